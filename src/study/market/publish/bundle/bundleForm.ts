/*
 * Holds the rules of the bundle form: its empty state, how a stored listing becomes form values,
 * how the weight is stepped and tidied, and what stops the form from being sent. Prices and weight
 * stay text while they are edited, and kind, tags and condition are positions in tables. A kind is
 * the listing type minus 2, so the types 2, 3 and 4 become 0, 1 and 2.
 */
import { fixed, numadd } from '@/foundation/money'
import { deliveryTypes, type Listing } from '@/shell/cards/studyListing'
import {
  deliveryMethods,
  deliveryPreference,
  emptyDeliveryPreference,
  type DeliveryPreference,
} from '../../../common/deliveryPreference'
import { listingImageIds } from '../../../common/listingRules'
import { storedPhotos } from '../../../common/studyPhotos'
import { conditionIndexOf, defaultCondition } from '../form/conditions'
import type { Offer } from '../form/listingBody'

export interface BundleForm extends Offer {
  /** A position in `bundleKinds`. */
  bundleTypeIndex: number
  /** Positions in the kind's tags, in the order ticked. */
  selectedBundleTags: number[]
  bundleTitle: string
  /** Kilograms, as typed. */
  bundleWeight: string
  bundleQuantity: number
  deliveryModes: DeliveryPreference
}

/**
 * The outer position is the kind. Forms hold positions in these rows, so reordering a row changes
 * what a ticked tag means.
 */
export const bundleTagGroups = [
  ['无缺页', '无明显污渍', '少量笔记', '封面磨损', '内页泛黄', '有折痕'],
  ['配件齐全', '功能正常', '有使用痕迹', '轻微划痕', '配件缺失', '功能异常'],
  ['外观完好', '功能正常', '配件齐全', '有使用痕迹', '轻微破损', '配件缺失'],
]

/**
 * The positions are read in the current kind's row and would name other tags after a change of
 * kind, which is why `ofKind` empties them.
 */
export const tagNames = ({ bundleTypeIndex, selectedBundleTags }: BundleForm) =>
  selectedBundleTags.map((tag) => bundleTagGroups[bundleTypeIndex]![tag]!)

/** What choosing a kind sets. */
export const ofKind = (bundleTypeIndex: number) => ({
  bundleTypeIndex,
  bundleQuantity: bundleTypeIndex ? 1 : 2,
  selectedBundleTags: [],
})

/** What is emptied for the next bundle. */
export const blankItem = () => ({
  images: [],
  bundleTitle: '',
  description: '',
  bundleWeight: '',
  salePrice: '',
})

export const emptyBundleForm = (): BundleForm => ({
  ...ofKind(0),
  ...blankItem(),
  conditionIndex: defaultCondition,
  originalPrice: '',
  deliveryModes: emptyDeliveryPreference(),
})

const between = (least: number, value: number, most: number) => Math.min(most, Math.max(least, value))

/** Freight paid on delivery gives a choice that isn't valid, so that the owner has to choose again. */
function deliveryOf({ deliveryType, freightType, fixedFreight }: Listing): DeliveryPreference {
  // Freight types count from 1 and methods from 0: type 3 gives method 2, and a missing type
  // counts as 1. A listing for pickup alone ignores its freight type.
  const type = Number(deliveryType)
  return {
    method:
      type === deliveryTypes.pickup
        ? deliveryMethods.noCourier
        : between(0, (Number(freightType) || 1) - 1, 3),
    pickup: type === deliveryTypes.pickup || type === deliveryTypes.either,
    fixedFreight: String(fixedFreight ?? ''),
  }
}

export function bundleFormOf(listing: Listing): BundleForm {
  // Kept within the three kinds: a type of 9 gives 7, which is cut to 2.
  const bundleTypeIndex = between(0, Number(listing.listingType) - 2, 2)
  const remark = listing.conditionRemark ?? ''
  // Tags are recovered by looking for each tag of the kind in the remark, so words that match none
  // are dropped. The quantity is the first of the three counts that isn't zero or missing, else 1.
  return {
    bundleTypeIndex,
    selectedBundleTags: bundleTagGroups[bundleTypeIndex]!.flatMap((tag, index) =>
      remark.includes(tag) ? index : [],
    ),
    bundleTitle: listing.title ?? '',
    description: listing.description ?? '',
    bundleWeight: String(listing.productWeight ?? ''),
    bundleQuantity:
      [listing.bookQuantity, listing.toyQuantity, listing.otherQuantity].map(Number).find(Boolean) ?? 1,
    images: storedPhotos(listingImageIds(listing)),
    conditionIndex: conditionIndexOf(listing.conditionLevel, 1),
    salePrice: String(listing.salePrice ?? ''),
    originalPrice: String(listing.originalPrice ?? ''),
    deliveryModes: deliveryOf(listing),
  }
}

export const leastWeight = 0.01

/**
 * Text that is no finite number counts as 0, so stepping up from an empty field gives 0.5.
 */
const kilograms = (weight: string) => (Number.isFinite(Number(weight)) ? Number(weight) : 0)
const weightText = (weight: string) => String(Math.max(leastWeight, Number(weight)))

export const adjustWeight = (weight: string, step: 1 | -1) => weightText(numadd(kilograms(weight), step / 2))

/**
 * Rounds first and applies the minimum afterwards: 0.001 becomes 0.00 and then 0.01, so a positive
 * weight never turns into zero.
 */
export const normalizeWeight = (weight: string) =>
  kilograms(weight) > 0 ? weightText(fixed(kilograms(weight))) : ''

/** Why the form can't be sent yet. */
export function bundleRefusal(form: BundleForm) {
  // The first failing check decides the message, and undefined means that the form can be sent. An
  // empty price is refused like 0, because `Number('')` is 0.
  if (!form.images.length) return '请上传物品实拍'
  if (!form.bundleTitle.trim()) return '请输入商品标题'
  if (!form.description.trim()) return '请输入物品说明'
  if (!Number(form.salePrice)) return '请填写售价'
  if (kilograms(form.bundleWeight) <= 0) return '请填写大于0的重量'
  if (!form.bundleQuantity) return '请填写物品数量'
  if (!deliveryPreference(form.deliveryModes)) return '请完善发货方式，固定邮费最多两位小数'
}
