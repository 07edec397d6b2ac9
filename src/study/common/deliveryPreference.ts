import { fixed, type Amount } from '@/foundation/money'
import { postJson, success } from '@/foundation/request'
import { deliveryTypes, freightTypes, type Delivery, type Listing } from '@/shell/cards/studyListing'
import type { PersonalBookstore } from '../shared/personalBookstore'
import { isBundle } from './listingRules'

/** Each is the `freightType` less 1. */
export const deliveryMethods = { free: 0, fixed: 2, noCourier: 3 } as const

/** How a seller hands goods over. */
export interface DeliveryPreference {
  /** See `deliveryMethods`. */
  method: number
  pickup: boolean
  /** Two decimals where the buyer pays it, else empty. */
  fixedFreight: string
}

type DeliveryDraft = { method?: unknown; pickup?: unknown; fixedFreight?: Amount } | null | undefined

export const emptyDeliveryPreference = (): DeliveryPreference => ({
  method: deliveryMethods.free,
  pickup: false,
  fixedFreight: '',
})

/** The normalised choice; null when it isn't valid. */
export function deliveryPreference(draft: DeliveryDraft): DeliveryPreference | null {
  const method = Number(draft?.method ?? NaN)
  const pickup = !!draft?.pickup
  const asksNoFreight = method === deliveryMethods.free || (method === deliveryMethods.noCourier && pickup)
  if (asksNoFreight) return { method, pickup, fixedFreight: '' }
  const freight = String(draft?.fixedFreight ?? '')
  const isFreight = /^\d+(\.\d{1,2})?$/.test(freight) && Number(freight) > 0 && Number(freight) <= 99999999.99
  return method === deliveryMethods.fixed && isFreight
    ? { method, pickup, fixedFreight: fixed(freight) }
    : null
}

export const shipsFree = (choice?: DeliveryPreference | null) => choice?.method === deliveryMethods.free

/** The fields of a study's default. */
export function deliverySettingsPayload(draft: DeliveryDraft) {
  const choice = deliveryPreference(draft)
  if (!choice) return null
  const withCourier = choice.pickup ? deliveryTypes.either : deliveryTypes.courier
  const deliveryType = choice.method === deliveryMethods.noCourier ? deliveryTypes.pickup : withCourier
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
  const isWritten =
    delivery === deliveryTypes.courier || delivery === deliveryTypes.either
      ? freight === freightTypes.free || freight === freightTypes.fixed
      : delivery === deliveryTypes.pickup && freight === freightTypes.notSent
  const pickup = delivery !== deliveryTypes.courier
  return isWritten ? deliveryPreference({ method: freight - 1, pickup, fixedFreight }) : null
}

export const listingDeliveryPreference = ({ deliveryType, freightType, fixedFreight }: Delivery) =>
  preferenceOf(deliveryType, freightType, fixedFreight)

export const bookstoreDeliveryPreference = (study?: PersonalBookstore | null) =>
  preferenceOf(study?.defaultDeliveryType, study?.defaultFreightType, study?.defaultFixedFreight)

const isPublished = ({ listingStatus }: Listing) => [1, 2, 3, 4, 5, 6].includes(Number(listingStatus))

/** The choice of the first published bundle that has one. */
export const publishedBundleDeliveryPreference = (listings: readonly Listing[]) =>
  listings
    .filter((listing) => isBundle(listing) && isPublished(listing))
    .map(listingDeliveryPreference)
    .find(Boolean) ?? null

export function deliveryPreferenceText(draft: DeliveryDraft) {
  const choice = deliveryPreference(draft)
  if (!choice) return '未设置'
  if (choice.method === deliveryMethods.noCourier) return '买家自提'
  const freight = choice.fixedFreight ? `邮费¥${choice.fixedFreight}` : '包邮'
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
