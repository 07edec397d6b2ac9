import { onScopeDispose, ref, watch } from 'vue'
import { invitationPage, ownShareBookNo } from '@/foundation/share/shareCode'
import { removeLocalFile } from '@/phone/localFiles'
import { getStorage } from '@/phone/storage'
import { pictureFailed } from '../kit/album'
import { useCode } from '../kit/useCode'
import type { PosterTemplate } from './templatePoster'

/**
 * Draws several templates as posters with the user's invitation code, one after another. `posters` holds their
 * files, an empty text for one that isn't drawn yet. A new `draw` replaces the run under way.
 */
export function usePosterRun(count: number, templates: () => Promise<PosterTemplate[]>) {
  const posters = ref<string[]>(Array(count).fill(''))
  const state = ref<'unstarted' | 'drawing' | 'drawn' | 'failed'>('unstarted')
  const code = useCode()
  let run = 0

  watch(
    () => [...posters.value],
    (now, before) => before.filter((file) => !now.includes(file)).forEach(removeLocalFile),
  )
  onScopeDispose(() => {
    run++
    posters.value.forEach(removeLocalFile)
  })

  async function draw() {
    const own = ++run
    state.value = 'drawing'
    try {
      const [all, { posterFrame }] = await Promise.all([
        templates(),
        import('./templatePoster'),
        code.path.value || code.need(invitationPage, ownShareBookNo(), { width: 1280 }),
      ])
      const drawPoster = await posterFrame(getStorage('userMessage') ?? {}, code.path.value)
      for (const [index, template] of all.entries()) {
        const file = await drawPoster(template)
        if (own !== run) return removeLocalFile(file)
        posters.value[index] = file
      }
      state.value = 'drawn'
    } catch {
      if (own !== run) return
      state.value = 'failed'
      pictureFailed()
    }
  }

  return { posters, state, draw }
}

export type PosterRun = ReturnType<typeof usePosterRun>
