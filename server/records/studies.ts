import type { StudyListing } from '@/shell/cards/studyListing'
import { newId } from '../framework/ids'
import { records } from '../framework/records'
import { daysFromNow } from '../framework/time'
import { bookPhoto, thingPhoto } from '../pictures/still'
import { momentOf } from './posts'
import { bundleList, listingTexts } from './postTexts'
import { rows, titleNamed } from './titles'
import { keepPicture } from './uploads'

declare module '../framework/records' {
  interface Db {
    personalBookstores: PersonalBookstore[]
    studyListings: StudyListing[]
  }
}

/** The small second-hand shop of a reader. */
export interface PersonalBookstore {
  id: string
  ownerUserId: string
  bookstoreName: string
  avatarImageId: string
  backgroundImageId: string
  introduction: string
  contactMobile: string
  addressId: string
  /** 2 and 4 digits; `regionId` is the district. */
  provinceCode: string
  cityCode: string
  regionId: number
  addressDetail: string
  latitude: number
  longitude: number
  /** 1 open, 2 resting, 3 closed */
  businessStatus: 1 | 2 | 3
  /** Above 1 the owner can't publish; at 3 buyers can't buy either. */
  riskStatus: number
  /** 1: it may trade. */
  status: number
  /** 0 to 10; 0 without a rating */
  ratingScore: number
  ratingCount: number
  completedOrderCount: number
  defaultDeliveryType: 1 | 2 | 3 | null
  defaultFreightType: 1 | 3 | 4 | null
  defaultFixedFreight: number | null
}

/*
 * Who is who:
 * - U1001 林间, the usual reader: open, with books and bundles in every state (`ownGoods`).
 * - U1002 阿木, U1004 青禾, U1005 小满妈妈, U1006 晚舟, U1007 老周, U1009 石榴, U1011 苏苏: open, they fill the market.
 *   苏苏 has neither a default delivery nor a rating.
 * - U1008 知夏 rests, U1010 江上 is restricted, U1012 阿远 has closed; each has one book on sale.
 * - U1003 南风 and the keepers have no study.
 */
const sellers = ['U1002', 'U1004', 'U1005', 'U1006', 'U1007', 'U1009', 'U1011']
const owners = [...sellers, 'U1001', 'U1008', 'U1010', 'U1012']

const noDefaults = { defaultDeliveryType: null, defaultFreightType: null, defaultFixedFreight: null }
const peculiarities: Record<string, Partial<PersonalBookstore>> = {
  U1011: { ...noDefaults, ratingScore: 0, ratingCount: 0 },
  U1008: { businessStatus: 2 },
  U1010: { riskStatus: 3 },
  U1012: { businessStatus: 3 },
}

records('personalBookstores', (db, random) =>
  owners.map((ownerUserId, index): PersonalBookstore => {
    const { userName, userImage, introduction, mobile } = db.users.find(
      ({ userId }) => userId === ownerUserId,
    )!
    const { openCityId, latitude, longitude, address } = db.pavilions[index]!
    return {
      id: newId('SF', random),
      ownerUserId,
      bookstoreName: `${userName}的个人书房`,
      avatarImageId: userImage,
      backgroundImageId: `scene-${index + 1}`,
      introduction,
      contactMobile: mobile,
      addressId: '',
      provinceCode: openCityId.slice(0, 2),
      cityCode: openCityId.slice(0, 4),
      regionId: Number(openCityId),
      addressDetail: `${address}附近`,
      latitude: latitude + random() / 100,
      longitude: longitude + random() / 100,
      businessStatus: 1,
      riskStatus: 1,
      status: 1,
      ratingScore: random.int(84, 100) / 10,
      ratingCount: 3 + index,
      completedOrderCount: random.int(1, 60),
      defaultDeliveryType: 3,
      defaultFreightType: 3,
      defaultFixedFreight: 6,
      ...peculiarities[ownerUserId],
    }
  }),
)

const takenDown = (platformOffReason: string, canRelist: boolean) =>
  ({ listingStatus: 5, platformOffReason, platformOffTime: daysFromNow(-2), canRelist }) as const

/** Further listings, each like the one of the market that begins with that title, and sold by 林间 unless said. */
const ownGoods = (): [title: string, given?: Partial<StudyListing>][] => [
  ['瓦尔登湖', { stock: 3 }],
  ['人间词话'],
  ['推理小说'],
  ['手工木火车'],
  ['地球仪'],
  ['昆虫记', { listingStatus: 3, stock: 0 }],
  ['小学课外书', { listingStatus: 3, stock: 0 }],
  ['史记', { listingStatus: 4 }],
  ['毛绒小熊', { listingStatus: 4 }],
  ['浮生六记', takenDown('实拍图片不清晰，请重新拍摄后上架', true)],
  ['黑胶风格', takenDown('该类商品暂不支持在个人书房出售', false)],
  ['安徒生童话', { sellerUserId: 'U1008' }],
  ['契诃夫短篇小说选', { sellerUserId: 'U1010' }],
  ['基督山伯爵', { sellerUserId: 'U1012' }],
]

records('studyListings', (db, random) => {
  const deliveries = [
    { deliveryType: 1, freightType: 1, fixedFreight: null },
    { deliveryType: 3, freightType: 1, fixedFreight: null },
    { deliveryType: 3, freightType: 3, fixedFreight: 6 },
    { deliveryType: 1, freightType: 3, fixedFreight: 8 },
    { deliveryType: 2, freightType: 4, fixedFreight: null },
  ] as const

  const books = rows(listingTexts).map(([name = '', description = '', share, condition], index) => {
    const title = titleNamed(db, name)
    return {
      listingType: 1 as const,
      bookCategoryId: title.id,
      isbnCode: title.isbnCode,
      title: name,
      author: title.author,
      publisher: title.publisher,
      pieces: 1,
      conditionLevel: Number(condition),
      conditionRemark: description,
      description,
      packageContent: null,
      productWeight: null,
      originalPrice: title.fixedPrice,
      salePrice: Math.max(5, Math.round(title.fixedPrice * Number(share))),
      productImages: [keepPicture(db, `listing-${index + 1}`, () => bookPhoto(title, `listing-${index}`))],
    }
  })
  const bundles = rows(bundleList).map(
    ([title = '', price, original, kind, pieces, drawing = ''], index) => ({
      listingType: Number(kind) as 2 | 3 | 4,
      bookCategoryId: null,
      isbnCode: '',
      title,
      author: '',
      publisher: '',
      pieces: Number(pieces),
      conditionLevel: random.int(1, 3),
      conditionRemark: '',
      description: title,
      packageContent: JSON.stringify({
        type: ['图书', '玩具', '其它'][Number(kind) - 2],
        quantity: Number(pieces),
        tags: [],
      }),
      productWeight: 1.5,
      originalPrice: Number(original),
      salePrice: Number(price),
      productImages: [keepPicture(db, `bundle-${index + 1}`, () => thingPhoto(drawing, index))],
    }),
  )

  const all = random.some([...books, ...bundles], books.length + bundles.length)
  const market = all.map(({ productImages, pieces, ...listing }, index): StudyListing => {
    const store = random.pick(db.personalBookstores.slice(0, sellers.length))
    return {
      id: newId('XZ', random),
      bookstoreId: store.id,
      sellerUserId: store.ownerUserId,
      ...listing,
      bookQuantity: listing.listingType < 3 ? pieces : 0,
      toyQuantity: listing.listingType === 3 ? pieces : 0,
      otherQuantity: listing.listingType === 4 ? pieces : 0,
      ...random.pick(deliveries),
      editionInfo: '',
      supportBookCoupon: 0,
      stock: 1,
      productImages: JSON.stringify(productImages),
      listingStatus: 1,
      createTime: momentOf(db, random, index, all.length),
    }
  })
  const further = ownGoods().map(([title, given], index): StudyListing => {
    const sellerUserId = given?.sellerUserId ?? 'U1001'
    return {
      ...market.find((listing) => listing.title.startsWith(title))!,
      id: newId('XZ', random),
      bookstoreId: db.personalBookstores.find(({ ownerUserId }) => ownerUserId === sellerUserId)!.id,
      sellerUserId,
      ...deliveries[index % deliveries.length]!,
      createTime: daysFromNow(-101 - index),
      ...given,
    }
  })
  return [...market, ...further]
})
