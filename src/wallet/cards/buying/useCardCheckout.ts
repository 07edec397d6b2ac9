import { computed, ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { addressTerms } from '@/foundation/place/addressRules'
import { isAnswered, postJson, success } from '@/foundation/request'
import { canshu } from '@/foundation/request/parameters'
import { getStorage } from '@/phone/storage'
import { hasTotal, type CardFee } from './cardFee'
import { isPhysical } from './cardSeries'

/** The cards, address and invoice of a purchase, and what they cost. */
export function useCardCheckout() {
  const { booklist = [], imgId, cardType = 1 } = getStorage('checkSettlement') ?? {}
  const physical = isPhysical(cardType)
  const address = shallowRef(getStorage('address'))
  const operateInvoice = shallowRef(getStorage('operateInvoice'))

  /** What is sent to price the order and to make it. */
  const fields = computed(() => ({
    addressId: address.value?.id || undefined,
    itemFees: booklist.map(({ id, amount }) => ({ cardInfoId: id, amount, imgId })),
    cardType,
    invoiceType: operateInvoice.value ? 1 : 2,
    operateInvoice: operateInvoice.value,
  }))
  /** Everything that a price depends on; an edited address keeps its id. */
  const terms = computed(() => JSON.stringify({ ...fields.value, addressId: addressTerms(address.value) }))

  const priced = shallowRef<{ terms: string; fee: CardFee }>()
  const asking = ref(true)
  const rcOrderFreeTransFee = ref<string>()
  const newest = latest()

  /**
   * True when what is chosen has a price: the newest, or the last one where the server doesn't tell. Without any nothing is
   * ordered, since a bank transfer names the sum, and an order of 0 is paid from the balance without a question.
   */
  async function calculate() {
    address.value = getStorage('address')
    operateInvoice.value = getStorage('operateInvoice')
    if (!booklist.length) return false
    asking.value = true
    void readFactor()
    const answer = await newest(
      Promise.all([terms.value, postJson<CardFee>('/client/orderCard/addFeeCalculate', fields.value)]),
    )
    if (!answer) return false
    asking.value = false
    const [asked, reply] = answer
    if (success(reply) && hasTotal(reply.data)) priced.value = { terms: asked, fee: reply.data }
    else if (!isAnswered(reply)) return false
    return priced.value?.terms === asked
  }

  async function readFactor() {
    const reply = await canshu('rcOrderFreeTransFee')
    rcOrderFreeTransFee.value = reply.data?.rcOrderFreeTransFee ?? rcOrderFreeTransFee.value
  }

  return {
    booklist,
    imgId,
    cardType,
    physical,
    address,
    lacksAddress: computed(() => physical && !address.value?.id),
    operateInvoice,
    fields,
    terms,
    /** The last figures, which may be those of an earlier choice. */
    fee: computed(() => priced.value?.fee),
    isPriced: computed(() => priced.value?.terms === terms.value),
    asking,
    rcOrderFreeTransFee,
    calculate,
  }
}

export type CardCheckout = ReturnType<typeof useCardCheckout>
