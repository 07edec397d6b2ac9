import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { getData, success } from '@/foundation/request'
import { removeLocalFile } from '@/phone/localFiles'
import { getStorage } from '@/phone/storage'
import { onShareAppMessage, onUnload } from '@/runtime/pages'
import { useLocalFile } from '@/sharecards/kit/useLocalFile'
import { getMyStudy } from '../../shared/personalBookstore'
import { defaultRoomName, storedUser } from '../owner'
import { drawStatsPicture } from './statsPicture'
import { figuresOf, periods, type Figures, type Period, type StudyStatistics } from './studyStatistics'
import { storefrontPath } from '../../market/shareCards/publishedBookShare'

export function useStatistics() {
  const newest = latest()
  const period = ref<Period>('7d')
  const loading = ref(true)
  /** Those of the chosen period; undefined while they aren't loaded. */
  const figures = shallowRef<Figures>()
  const shareImagePath = useLocalFile()
  let roomName = ''

  async function loadName() {
    const reply = await getMyStudy()
    if (success(reply)) roomName = reply.data?.bookstoreName ?? ''
  }

  async function drawSharePicture(periodName: string, drawn: Figures) {
    const user = storedUser()
    const name = roomName || getStorage('personalStudyName') || user.personalStudyName || user.roomName
    const path = await drawStatsPicture(name || defaultRoomName(user), periodName, drawn).catch(() => '')
    if (figures.value === drawn) shareImagePath.value = path
    else removeLocalFile(path)
  }

  function forget() {
    newest.drop()
    figures.value = undefined
    shareImagePath.value = ''
  }

  async function load() {
    const { days, label } = periods.find(({ value }) => value === period.value)!
    forget()
    loading.value = true
    void loadName()
    const reply = await newest(
      getData<StudyStatistics>('/client/personalBookstore/statistics', { days }, 'wutip'),
    )
    if (!reply) return
    loading.value = false
    if (!success(reply)) return
    figures.value = figuresOf(reply.data)
    await drawSharePicture(label, figures.value)
  }

  function choosePeriod(chosen: Period) {
    if (chosen === period.value && figures.value) return
    period.value = chosen
    void load()
  }

  onShareAppMessage(() => ({
    title: figures.value
      ? `我的个人书房成交了${figures.value.orderCount}单，快来看看吧`
      : '我的个人书房，快来看看吧',
    path: storefrontPath(storedUser()),
    imageUrl: shareImagePath.value || undefined,
  }))
  onUnload(forget)

  return { period, loading, figures, load, choosePeriod }
}
