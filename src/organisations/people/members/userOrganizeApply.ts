import { ref } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { wait } from '@/foundation/async/wait'
import { getData, postJson, type Rows } from '@/foundation/request'
import { showToast } from '@/runtime/overlays'
import type { Person, TakeOut, Verdict } from '../person'

export const queryApplies = (organizeId: string | undefined, pageNum = 1) =>
  getData<Rows<Person>>('/client/userOrganizeApply/query', { organizeId, pageNum, pageSize: 10 })

/** Showing an application and deciding the ticked ones. `read` lists those that still wait. */
export function useReview(read: () => Promise<readonly Person[] | undefined>) {
  const message = ref<Person>()
  const show = ref(false)

  function open(application: Person) {
    message.value = application
    show.value = true
  }

  const decide = useAction(
    recordStep({
      send({ type, checkedArr }: { type: Verdict; checkedArr: string[] }, _takeOut: TakeOut) {
        const decision = { ids: checkedArr.join(','), verify: type, rejectionReason: '' }
        return postJson('/client/userOrganizeApply/verify', decision)
      },
      read,
      isDone: (waiting, { checkedArr }) => !waiting.some(({ id }) => checkedArr.includes(String(id))),
      async done(reply, { checkedArr }, takeOut) {
        takeOut(checkedArr)
        // Another administrator may have decided otherwise.
        showToast(reply ? '操作成功' : '申请已处理')
        await wait(500)
        // An earlier reading may have brought them back meanwhile.
        takeOut(checkedArr)
      },
    }),
  )

  return { message, show, open, decide }
}

export const noApplies = { icon: 'people', text1: '暂无成员申请~' }
