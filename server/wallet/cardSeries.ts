import { cardTypes } from '@/wallet/cards/buying/cardSeries'
import { records, type Db } from '../framework/records'
import { get, paged, refuse } from '../framework/routes'
import { daysFromNow } from '../framework/time'

declare module '../framework/records' {
  interface Db {
    cardSeries: { id: string; name: string; imageId: string }[]
    cardInfos: CardInfo[]
  }
}

/** One face value of a series. */
interface CardInfo {
  id: string
  seriesId: string
  seriesName: string
  /** See `cardTypes`. */
  type: 1 | 2
  parValue: number
  cardFee: number
  ruleRemark: string
  endTime: string
}

records('cardSeries', () => [
  { id: 'KX1', name: '四季阅读卡', imageId: '' },
  { id: 'KX2', name: '亲子阅读卡', imageId: 'scene-2' },
  { id: 'KX3', name: '书香礼品卡', imageId: 'scene-5' },
])

const prices = [
  [50, 48.8],
  [100, 95],
  [200, 185],
] as const

records('cardInfos', (db) =>
  db.cardSeries.flatMap(({ id: seriesId, name: seriesName }) =>
    Object.values(cardTypes).flatMap((type) =>
      prices.map(([parValue, cardFee]) => ({
        id: `${seriesId}-${type}-${parValue}`,
        seriesId,
        seriesName,
        type,
        parValue,
        cardFee,
        ruleRemark:
          '1.可用于借阅、购买新书和二手书，可分多次使用\n2.有效期一年，不可兑换现金\n3.未使用的卡可以赠送给好友',
        endTime: parValue === 200 ? daysFromNow(90) : '',
      })),
    ),
  ),
)

const infosOf = (db: Db, id: string, cardType: number) =>
  db.cardInfos.filter(({ seriesId, type }) => seriesId === id && type === cardType)

function seriesRows(db: Db) {
  const values = (id: string, cardType: number) =>
    infosOf(db, id, cardType)
      .map(({ parValue }) => parValue)
      .join('/')
  return db.cardSeries.map((series) => ({
    ...series,
    electronicaValue: values(series.id, cardTypes.electronic),
    entityValue: values(series.id, cardTypes.physical),
  }))
}

get('/client/cardSeries/query', ({ db, fields }) =>
  paged(
    seriesRows(db).filter((row) => (fields.entityCardType ? row.entityValue : row.electronicaValue)),
    fields,
  ),
)

get(
  '/client/cardSeries/detail',
  ({ db, fields }) => seriesRows(db).find(({ id }) => id === fields.id) ?? refuse('阅读卡系列不存在'),
)

get('/client/cardInfo/query', ({ db, fields }) =>
  paged(infosOf(db, fields.seriesId, Number(fields.type)), fields),
)
