import { timeSub, type DateText } from '@/foundation/format/dates'
import { mul, numadd, type Amount } from '@/foundation/money'

export const cardTypes = { electronic: 1, physical: 2 } as const

type CardType = (typeof cardTypes)[keyof typeof cardTypes]

export const cardTypeNames = ['电子卡', '实体卡']

export const isPhysical = (cardType: unknown) => Number(cardType) === cardTypes.physical

export interface CardSeries {
  id: string
  name?: string | null
  imageId?: string | null
  /** The face values of its electronic and of its physical cards, as one text each. */
  electronicaValue?: Amount
  entityValue?: Amount
}

/** One face value of a series. */
export interface CardInfo {
  id: string
  seriesName?: string | null
  /** What the card holds, and what it costs. */
  parValue?: Amount
  cardFee?: Amount
  ruleRemark?: string | null
  /** The end of its sale. */
  endTime?: DateText
}

export type ChosenValue = CardInfo & { amount: number }

export interface CheckSettlement {
  booklist: ChosenValue[]
  /** The picture of the series. */
  imgId?: string | null
  cardType: CardType
}

export const isOnSale = ({ endTime }: CardInfo) => !(timeSub(endTime, '', 'second') <= 0)

export const totalOf = (values: readonly ChosenValue[]) =>
  numadd(0, 0, ...values.map(({ cardFee, amount }) => mul(cardFee ?? 0, amount)))
