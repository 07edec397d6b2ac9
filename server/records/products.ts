import { collectTypes } from '@/points/shared/mallStatus'
import { no, yes } from '../framework/codes'
import { newId } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { thingPhoto } from '../pictures/still'
import { momentOf } from './posts'
import { goodsList } from './postTexts'
import { keepPicture } from './uploads'

declare module '../framework/records' {
  interface Db {
    productClassifications: { id: string; classificationName: string }[]
    products: Product[]
    /** What each pavilion has of a product; together, the product's own figures. */
    productStocks: { productId: string; warehouseCode: string; totalStock: number; soldQuantity: number }[]
  }
}

/** Something that the points mall sells. */
export interface Product {
  id: string
  productName: string
  subtitle: string
  productImages: string
  cashPrice: number
  pointsRequired: number
  /** Whether points may pay for it. */
  isPointsExchange: 1 | 2
  /** Any of `collectTypes`, joined by commas. */
  collectType: string
  pickupWarehouseCodes: string
  productClassificaId: string
  totalStock: number
  soldQuantity: number
  brief: string
  createTime: string
}

const classes: Record<string, string[]> = {
  阅读好物: ['bookmark', 'lamp', 'bookends', 'jacket'],
  文具手账: ['notebook', 'pen', 'calendar', 'postcards'],
  生活: ['bag', 'mug', 'tea', 'puzzle'],
  // The reading benefit opens the mall on this one, by name.
  阅读权益: [],
}

records('productClassifications', () =>
  Object.keys(classes).map((classificationName, index) => ({ id: `PC${index + 1}`, classificationName })),
)

records('products', (db, random) => {
  const list = goodsList.trim().split('\n')
  const goods = random.some(list, list.length).map((line, index): Product => {
    const [productName = '', cash, points, drawing = ''] = line.split('|')
    const kind = Object.keys(classes).find((name) => classes[name]!.includes(drawing))
    return {
      id: newId('SP', random),
      productName,
      subtitle: points ? '积分可抵部分现金' : '',
      productImages: keepPicture(db, `goods-${index + 1}`, () => thingPhoto(drawing, index)),
      cashPrice: Number(cash),
      pointsRequired: Number(points),
      isPointsExchange: points ? yes : no,
      collectType: [collectTypes.pickup, collectTypes.express].join(),
      pickupWarehouseCodes: '001,002,003',
      productClassificaId: db.productClassifications.find((row) => row.classificationName === kind)!.id,
      totalStock: random.int(40, 200),
      soldQuantity: random.int(0, 39),
      brief: `${productName}，为读书的日子准备。`,
      createTime: momentOf(db, random, index, list.length),
    }
  })
  const virtual: Product = {
    ...goods.at(-1)!,
    id: newId('SP', random),
    productName: '电子书签套装',
    subtitle: '兑换后即时到账',
    productImages: keepPicture(db, 'goods-virtual', () => thingPhoto('bookmark', list.length)),
    cashPrice: 3,
    pointsRequired: 300,
    isPointsExchange: yes,
    collectType: String(collectTypes.virtual),
    pickupWarehouseCodes: '',
    productClassificaId: db.productClassifications.at(-1)!.id,
    brief: '十二张电子书签，每月一张。',
  }
  return [...goods, virtual]
})

records('productStocks', (db) =>
  db.products.flatMap(({ id: productId, pickupWarehouseCodes, totalStock, soldQuantity }) => {
    const codes = pickupWarehouseCodes.split(',').filter(Boolean)
    const share = (count: number, place: number) => Math.floor((count + place) / codes.length)
    return codes.map((warehouseCode, place) => ({
      productId,
      warehouseCode,
      totalStock: share(totalStock, place),
      soldQuantity: share(soldQuantity, place),
    }))
  }),
)

/** The product, and its stock at the pavilion if it has one there: a sale counts in both. */
export const stocksOf = (db: Db, productId: string, warehouseCode: string) => [
  ...db.products.filter(({ id }) => id === productId),
  ...db.productStocks.filter((row) => row.productId === productId && row.warehouseCode === warehouseCode),
]
