import type { PhoneBasketEntry } from '@/foundation/findBooksBasket'

/**
 * `findbookBasket.vue`, the copies that are kept on the phone, as the basket's screen drives it: the screen's bottom
 * bar serves both. It emits `huoqudata` each time it has loaded or its selection has changed, and `shulancount` when
 * it has lost a copy. What it exposes may be refs.
 */
export interface FindbookBasket {
  /** Brings the copies up to date. */
  init(): unknown
  allCheckFn(on: boolean): unknown
  /** The screen's edit mode has begun or ended. */
  clickEdit(isEdit: boolean): unknown
  /** "借阅" while only copies of this basket are chosen, or nothing at all. */
  settlementClick(): unknown

  /** How many are chosen, and which. The screen empties both before it loads. */
  allNum: number
  findcheckedArr: PhoneBasketEntry[]
  /** All that can be chosen is. */
  allCheck: boolean
  readonly findlist: readonly unknown[]
  /** Copies that can be borrowed now. */
  readonly findlist1: readonly unknown[]
}

/**
 * `scanBar.vue`, "扫码加入书篮", with what it opens. It emits `added` once a copy has come into one of the baskets: the
 * screen loads anew and has the badge counted.
 */
export interface ScanBar {
  /** Offers other copies for a row. */
  changeBook?(row: object): unknown
}
