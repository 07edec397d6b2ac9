import { ref, shallowRef } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { post } from '@/foundation/request'
import { appShare, shareTypes } from '@/foundation/share/appShare'
import { invitingPath } from '@/foundation/share/share'
import { ownShareBookNo } from '@/foundation/share/shareCode'
import { store } from '@/foundation/store'
import { showToast } from '@/runtime/overlays'
import { addressOf, onShareAppMessage } from '@/runtime/pages'
import type { Card } from '../../shared/card'
import { giftsOf, isWaiting, usualMessage } from './cardGive'

/** Gives a card away. The gift exists before it is shared, and stays until it is received or cancelled. */
export function useGiveCard(given: () => unknown) {
  const giving = shallowRef<Card>()
  const showGift = ref(false)
  /** The message; the next gift starts with it. */
  const tkinfotest = ref('')

  function startGift(card: Card) {
    giving.value = card
    showGift.value = true
  }

  let id: string | undefined
  const giveAway = recordStep({
    async send(cardId: Card['id'] | undefined) {
      const remark = tkinfotest.value.trim() || usualMessage
      const reply = await post<{ id?: string }>('/client/cardGive/addGiveCard', { cardId, remark })
      id = reply.data?.id
      return reply
    },
    async read(cardId) {
      given()
      // A success has told it already.
      if (id) return []
      const gifts = await giftsOf(cardId)
      id = gifts?.find(isWaiting)?.id
      return gifts
    },
    isDone: () => !!id,
    done: () => (showGift.value = false),
    tooLate: () => (showGift.value = false),
  })

  /** The address at which the new gift is received. */
  async function addGift() {
    if (!showGift.value || !(await giveAway(giving.value?.id))) return
    if (!id) return showToast('分享失败', { duration: 2000 })
    return addressOf('pagesmy/pages/other/checkDraw', { inviterShareBookNo: ownShareBookNo(), id })
  }

  const give = useAction(async () => {
    const path = await addGift()
    if (!path) return
    // Not awaited: a user who stays in WeChat never sends its answer back.
    void appShare(shareTypes.card, path.replace(/^\//, ''), `${store.imgUrl}/myImg/haibao1.jpg`).then(
      (sent) => sent === false && showToast('卡未送出，可在“赠送”中取消赠送', { duration: 3000 }),
    )
  })

  onShareAppMessage(async ({ from }) => ({
    title: 'Pagora',
    path: (from === 'button' && (await addGift())) || invitingPath(),
  }))

  return { giving, showGift, tkinfotest, startGift, give }
}
