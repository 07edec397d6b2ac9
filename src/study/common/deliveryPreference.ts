import { fixed, type Amount } from '@/foundation/money'
import { postJson, success } from '@/foundation/request'
import type { Delivery, Listing } from '@/shell/cards/studyListing'
import type { PersonalBookstore } from '../shared/personalBookstore'
import { isBundle } from './listingRules'

/** How a seller hands goods over. */
export interface DeliveryPreference {
  /** 0 courier with free shipping, 2 courier with `fixedFreight`, 3 no courier */
  method: number
  pickup: boolean
  /** Two decimals with method 2, else empty. */
  fixedFreight: string
}

type DeliveryDraft = { method?: unknown; pickup?: unknown; fixedFreight?: Amount } | null | undefined

export const emptyDeliveryPreference = (): DeliveryPreference => ({
  method: 0,
  pickup: false,
  fixedFreight: '',
})

/** The normalised choice; null when it isn't valid. */
export function deliveryPreference(draft: DeliveryDraft): DeliveryPreference | null {
  const method = Number(draft?.method ?? NaN)
  const pickup = !!draft?.pickup
  if (method === 0 || (method === 3 && pickup)) return { method, pickup, fixedFreight: '' }
  const freight = String(draft?.fixedFreight ?? '')
  const isFreight = /^\d+(\.\d{1,2})?$/.test(freight) && Number(freight) > 0 && Number(freight) <= 99999999.99
  return method === 2 && isFreight ? { method, pickup, fixedFreight: fixed(freight) } : null
}

/** The fields of a study's default. */
export function deliverySettingsPayload(draft: DeliveryDraft) {
  const choice = deliveryPreference(draft)
  if (!choice) return null
  const deliveryType = choice.method === 3 ? 2 : choice.pickup ? 3 : 1
  return { deliveryType, freightType: choice.method + 1, fixedFreight: Number(choice.fixedFreight) }
}

/** The fields of a listing, where no freight is null instead of 0. */
export function listingDeliveryFields(draft: DeliveryDraft) {
  const fields = deliverySettingsPayload(draft)
  return fields && { ...fields, fixedFreight: fields.fixedFreight || null }
}

/** Only the pairs of codes that the app writes are read back. */
function preferenceOf(deliveryType: unknown, freightType: unknown, fixedFreight: Amount) {
  const [delivery, freight] = [Number(deliveryType), Number(freightType)]
  const isWritten = delivery === 2 ? freight === 4 : [1, 3].includes(delivery) && [1, 3].includes(freight)
  return isWritten ? deliveryPreference({ method: freight - 1, pickup: delivery !== 1, fixedFreight }) : null
}

export const listingDeliveryPreference = ({ deliveryType, freightType, fixedFreight }: Delivery) =>
  preferenceOf(deliveryType, freightType, fixedFreight)

export const bookstoreDeliveryPreference = (study?: PersonalBookstore | null) =>
  preferenceOf(study?.defaultDeliveryType, study?.defaultFreightType, study?.defaultFixedFreight)

/** The choice of the first published bundle that has one. */
export const publishedBundleDeliveryPreference = (listings: readonly Listing[]) =>
  listings
    .filter((listing) => isBundle(listing) && [1, 2, 3, 4, 5, 6].includes(Number(listing.listingStatus)))
    .map(listingDeliveryPreference)
    .find(Boolean) ?? null

export function deliveryPreferenceText(draft: DeliveryDraft) {
  const choice = deliveryPreference(draft)
  if (!choice) return '未设置'
  if (choice.method === 3) return '买家自提'
  const freight = choice.method === 0 ? '包邮' : `邮费¥${choice.fixedFreight}`
  return `快递配送 · ${freight}${choice.pickup ? ' · 支持自提' : ''}`
}

export const deliverySaveFailure = '发货方式保存失败，请重试'

/** Saves the study's default. `choice` is what the server holds now; null after any failure. */
export async function saveDeliverySettings(wanted: DeliveryPreference) {
  const reply = await postJson<PersonalBookstore>('/client/personalBookstore/deliverySettings', {
    ...deliverySettingsPayload(wanted),
  })
  const study = success(reply) ? reply.data : undefined
  return { reply, study, choice: bookstoreDeliveryPreference(study) }
}
