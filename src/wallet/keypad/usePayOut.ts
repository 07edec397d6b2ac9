import { ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { isLost, success, type Reply } from '@/foundation/request'
import { hideToast } from '@/runtime/overlays'
import { onShow, openPage, topPage, usePage } from '@/runtime/pages'
import { useRecord } from '@/foundation/async/useRecord'

interface PayOut<Account> {
  read: () => Promise<Account | undefined>
  /** A figure of the account that rises with every accepted application. */
  paidOut: (account: Account) => number
  /** Must resolve with nothing only for a lost answer. */
  request: (amount: string) => Promise<Reply>
  /** For the result page: "yue" is the balance. */
  from?: 'yue'
}

/** Applies for a typed amount to be paid out of an account, and never twice after a lost answer. */
export function usePayOut<Account>({ read, paidOut, request, from }: PayOut<Account>) {
  const page = usePage()
  const { record: account, failed, load } = useRecord(read)
  const typed = ref('')
  onShow(load)

  /** An application whose answer was lost, and what had been paid out before it. */
  let lost: { amount: string; before: number } | undefined

  async function accepted(amount: string) {
    lost = undefined
    typed.value = ''
    // The old figures must not serve a second application.
    account.value = undefined
    if (topPage() === page) await openPage('/pagesmy/pages/deposit/returnSuccess', { from, zoncount: amount })
  }

  /** The account tells whether a lost application has arrived. True only when it surely has not. */
  async function wasNotMade({ amount, before }: NonNullable<typeof lost>) {
    const now = await read()
    if (!now) return false
    account.value = now
    if (paidOut(now) <= before) return true
    hideToast()
    await accepted(amount)
    return false
  }

  const apply = useAction(async (amount: string) => {
    if (lost && !(await wasNotMade(lost))) return
    if (!account.value) return
    const before = paidOut(account.value)
    const reply = await request(amount)
    lost = !isLost(reply) ? undefined : { amount, before }
    if (lost) await wasNotMade(lost)
    else if (success(reply)) await accepted(amount)
  })

  return { account, failed, load, typed, apply }
}
