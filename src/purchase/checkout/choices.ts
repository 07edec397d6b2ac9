import { unfitVouchers } from '@/basket/shared/unfitVouchers'
import { useKept } from '@/foundation/navigation/useKept'
import type { Address } from '@/foundation/place/addressRules'
import { hasOrdered } from '@/payment/useOrderRun'
import { getStorage, removeStorage, type Stored } from '@/phone/storage'
import { usePage } from '@/runtime/pages'

/** What the reader chooses in every purchase. */
export interface Choices {
  /** 0 "自取", 1 "快递"; the server's `collectType` is one more. */
  chooseIndex: 0 | 1
  userAddress?: Address
  /** The coupon for the books, the freight coupon, and the ids of reading cards joined by commas. */
  selectquan?: Stored['selectquan']
  select2quan?: Stored['select2quan']
  selectka?: string
}

/** A new checkout starts without the coupons and cards of an earlier one. */
export function newChoices(chooseIndex: Choices['chooseIndex']) {
  const page = usePage()
  if (!page.isReopened || hasOrdered(page))
    for (const key of ['selectquan', 'select2quan', 'selectka'] as const) removeStorage(key)
  return useKept<Choices>({ chooseIndex })
}

/** Takes what the address book and the pickers have left in storage. */
export function readChoices(choices: Choices) {
  const address = getStorage('address')
  choices.userAddress = address && address.id ? address : undefined
  choices.selectquan = getStorage('selectquan') || undefined
  choices.select2quan = getStorage('select2quan') || undefined
  choices.selectka = getStorage('selectka') || undefined
}

/** Drops the coupons and cards that a refused price speaks of; false when there are none. */
export function dropUnfit(choices: Choices, refusal?: string) {
  const { selectquan, select2quan, selectka } = choices
  const unfit = unfitVouchers({ selectquan, select2quan, selectka }, refusal)
  for (const key of unfit) {
    removeStorage(key)
    choices[key] = undefined
  }
  return unfit.length > 0
}

export const byCourier = ({ chooseIndex }: Choices) => chooseIndex === 1
