import { imageIds } from '@/foundation/format/images'
import { jianyi } from '@/foundation/status/reasonLists'
import { dealTypes, dealTypetext, type UnQualified } from '../unQualified'

/** A waiting record whose `proposalDealType` holds the sharer's choice. */
export type Decision = UnQualified & {
  /** The name of the pavilion's own proposal. */
  dealTypetextb: string
}

export const toDecision = (record: UnQualified): Decision => ({
  ...record,
  dealTypetextb: dealTypetext(record.proposalDealType),
})

/** A book that is only fit for recycling can't be donated. */
export const handlingsFor = ({ dealTypetextb }: Decision) =>
  dealTypetextb === dealTypetext(dealTypes.recycle)
    ? jianyi.filter(({ id }) => Number(id) !== dealTypes.donate)
    : jianyi

export const shippedBack = (decisions: readonly Decision[]) =>
  decisions.filter(({ proposalDealType }) => Number(proposalDealType) === dealTypes.shipBack)

export const volumesToShip = (decisions: readonly Decision[]) =>
  shippedBack(decisions).reduce((sum, { bookNum }) => sum + (Number(bookNum) || 0), 0)

/** The decisions as the server takes them. */
export const handleItemsOf = (decisions: readonly Decision[]) =>
  decisions.map(({ id, proposalDealType, qualifiedImg }) => ({
    itemId: id,
    dealType: Number(proposalDealType),
    imageId: imageIds(qualifiedImg)[0],
  }))
