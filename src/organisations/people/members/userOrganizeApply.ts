import { ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { wait } from '@/foundation/async/wait'
import { getData, type Rows } from '@/foundation/request'
import type { Person } from '../person'
import { operate } from '../userOrganizeMember'

export const queryApplies = (organizeId: string | undefined, pageNum = 1) =>
  getData<Rows<Person>>('/client/userOrganizeApply/query', { organizeId, pageNum, pageSize: 10 })

/** Reading applications and deciding the ticked ones. */
export function useReview(clearTicks: () => void, reload: () => unknown) {
  const message = ref<Person>()
  const show = ref(false)

  function read(application: Person) {
    message.value = application
    show.value = true
  }

  const decide = useAction(async ({ type, checkedArr }: { type: 1 | 2; checkedArr: string[] }) => {
    const decision = { ids: checkedArr.join(','), verify: type, rejectionReason: '' }
    if (!(await operate('/client/userOrganizeApply/verify', decision))) return
    clearTicks()
    await wait(500)
    await reload()
  })

  return { message, show, read, decide }
}

export const noApplies = { icon: 'people', text1: '暂无成员申请~' }
