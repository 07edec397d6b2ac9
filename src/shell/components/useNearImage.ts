import { onBeforeUnmount, onMounted, ref, watch, type Ref } from 'vue'
import { watchNear } from '../scroll/near'

type ImageState = 'waiting' | 'loading' | 'shown' | 'failed'

/** Lazy-loads an image when its element nears the viewport. */
export function useNearImage(place: Ref<HTMLElement | null>, address: () => string) {
  const state = ref<ImageState>('waiting')
  let stop = () => {}

  onMounted(() => {
    const near = watchNear(place.value!, (isNear) => {
      if (!isNear) return
      near.stop()
      if (state.value === 'waiting') state.value = 'loading'
    })
    stop = near.stop
  })
  onBeforeUnmount(() => stop())

  watch(address, () => {
    if (state.value !== 'waiting') state.value = 'loading'
  })

  const loaded = () => void (state.value = 'shown')
  const failed = () => void (state.value = 'failed')
  return { state, loaded, failed }
}
