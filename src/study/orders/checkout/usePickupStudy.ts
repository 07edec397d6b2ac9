import { computed, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { onefixed } from '@/foundation/money'
import { getData, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { setStorage } from '@/phone/storage'
import { pickupRegionName } from '../../common/pickupAddress'
import type { PublicStudy } from '../../shared/personalBookstore'
import { usePickupDistance } from '../common/usePickupDistance'

const locatingTexts = {
  unknown: '定位信息获取中',
  locating: '定位信息获取中',
  failed: '定位失败，点击重新获取',
  denied: '点击授权位置后展示距离',
}

/** The seller's study, and how far it is for a buyer who picks the goods up. */
export function usePickupStudy(bookstoreId: () => string | null | undefined) {
  const study = shallowRef<{ name: string; region: string; distance: string }>()
  const newest = latest()

  const pickup = usePickupDistance({
    dialog: { title: '提示', content: '当前位置权限未授权，请前往设置打开', confirmText: '去打开' },
    quietRetry: true,
    settled(position) {
      if (position) {
        store.setValue('userPosition', position)
        setStorage('userPosition', position)
      }
      return loadBookstore()
    },
  })

  async function loadBookstore() {
    if (!bookstoreId()) return
    const fields = { bookstoreId: bookstoreId(), ...pickup.position.value }
    const reply = await newest(
      getData<PublicStudy>('/client/personalBookstore/publicDetail', fields, 'wutip'),
    )
    if (!success(reply)) return
    const { bookstore, distanceKm } = reply.data ?? {}
    const kilometres = parseFloat(String(distanceKm ?? pickup.distanceTo(bookstore)))
    study.value = {
      name: bookstore?.bookstoreName || '个人书房',
      region: pickupRegionName(bookstore),
      distance: Number.isFinite(kilometres) ? `距你约${onefixed(kilometres)}km` : '',
    }
  }

  const selfPickupText = computed(() => {
    const state = pickup.state.value
    if (state !== 'located') return locatingTexts[state]
    return [study.value?.region, study.value?.distance].filter(Boolean).join(' · ') || '距离暂不可用'
  })

  return {
    studyName: computed(() => study.value?.name),
    selfPickupText,
    needsLocating: computed(() => ['denied', 'failed'].includes(pickup.state.value)),
    checkLocation: pickup.check,
    locate: pickup.locate,
    loadBookstore,
  }
}
