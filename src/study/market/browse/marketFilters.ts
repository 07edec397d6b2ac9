import { fixed } from '@/foundation/money'

export const marketCategories = [
  { key: 'books', name: '图书', title: '最新转卖', listingTypes: [1, 2] },
  { key: 'toys', name: '玩具', title: '最新玩具', listingTypes: [3] },
  { key: 'other', name: '其它', title: '最新其它', listingTypes: [4] },
]

export const menuSorts = { newest: '最新发布', nearest: '离我最近', discount: '折扣优先' }
export const priceSorts = { '': '默认排序', priceAsc: '从低到高', priceDesc: '从高到低' }

export const deliveries = [
  { deliveryType: '', name: '全部' },
  { deliveryType: '1', name: '支持快递' },
  { deliveryType: '2', name: '支持自提' },
]

export type MenuSort = keyof typeof menuSorts
type PriceSort = keyof typeof priceSorts

export interface MarketFilters {
  /** The last choice in the sort menu; a price sort overrides it. */
  defaultSort: MenuSort
  priceSort: PriceSort
  /** Two decimals; empty for no bound. */
  minPrice: string
  maxPrice: string
  deliveryType: string
  /** For the sort "nearest". */
  longitude?: number
  latitude?: number
}

export type PriceChoice = Pick<MarketFilters, 'priceSort' | 'minPrice' | 'maxPrice'>

export const noPriceChoice = (): PriceChoice => ({ priceSort: '', minPrice: '', maxPrice: '' })

export const sortOf = ({ priceSort, defaultSort }: MarketFilters) => priceSort || defaultSort

/** The filters as the request carries them: only what is set. */
export function filterFields(filters: MarketFilters) {
  const { longitude, latitude, minPrice, maxPrice, deliveryType } = filters
  const sort = sortOf(filters)
  return {
    sort,
    ...(sort === 'nearest' && { longitude, latitude }),
    ...(minPrice && { minPrice }),
    ...(maxPrice && { maxPrice }),
    ...(deliveryType && { deliveryType }),
  }
}

/** The typed bounds with two decimals, or what is wrong with them. */
export function priceBounds(least: string, most: string) {
  const typed = [least.trim(), most.trim()]
  if (typed.some((text) => text && !/^\d{1,8}(\.\d{0,2})?$/.test(text)))
    return '请输入正确的价格，最多两位小数'
  const [minPrice = '', maxPrice = ''] = typed.map((text) => text && fixed(text))
  if (minPrice && maxPrice && Number(minPrice) > Number(maxPrice)) return '最低价不能大于最高价'
  return { minPrice, maxPrice }
}
