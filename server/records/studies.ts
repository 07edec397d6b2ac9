import {
  deliveryTypes,
  freightTypes,
  listingStatus,
  listingTypes,
  type StudyListing,
} from '@/shell/cards/studyListing'
import { bundleKinds } from '@/study/common/listingRules'
import { businessStatus, riskStatus, tradeStatus } from '@/study/shared/studyCodes'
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
  /** See `businessStatus`. */
  businessStatus: 1 | 2 | 3
  /** See `riskStatus`. */
  riskStatus: number
  /** See `tradeStatus`. */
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
  U1008: { businessStatus: businessStatus.resting },
  U1010: { riskStatus: riskStatus.hidden },
  U1012: { businessStatus: businessStatus.closed },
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
      businessStatus: businessStatus.open,
      riskStatus: riskStatus.normal,
      status: tradeStatus.allowed,
      ratingScore: random.int(84, 100) / 10,
      ratingCount: 3 + index,
      completedOrderCount: random.int(1, 60),
      defaultDeliveryType: deliveryTypes.either,
      defaultFreightType: freightTypes.fixed,
      defaultFixedFreight: 6,
      ...peculiarities[ownerUserId],
    }
  }),
)

const takenDown = (platformOffReason: string, canRelist: boolean) =>
  ({
    listingStatus: listingStatus.platformOff,
    platformOffReason,
    platformOffTime: daysFromNow(-2),
    canRelist,
  }) as const

/** Further listings, each like the one of the market that begins with that title, and sold by 林间 unless said. */
const ownGoods = (): [title: string, given?: Partial<StudyListing>][] => [
  ['瓦尔登湖', { stock: 3 }],
  ['人间词话'],
  ['推理小说'],
  ['手工木火车'],
  ['地球仪'],
  ['昆虫记', { listingStatus: listingStatus.sold, stock: 0 }],
  ['小学课外书', { listingStatus: listingStatus.sold, stock: 0 }],
  ['史记', { listingStatus: listingStatus.off }],
  ['毛绒小熊', { listingStatus: listingStatus.off }],
  ['浮生六记', takenDown('实拍图片不清晰，请重新拍摄后上架', true)],
  ['黑胶风格', takenDown('该类商品暂不支持在个人书房出售', false)],
  ['安徒生童话', { sellerUserId: 'U1008' }],
  ['契诃夫短篇小说选', { sellerUserId: 'U1010' }],
  ['基督山伯爵', { sellerUserId: 'U1012' }],
]

records('studyListings', (db, random) => {
  const deliveries = [
    { deliveryType: deliveryTypes.courier, freightType: freightTypes.free, fixedFreight: null },
    { deliveryType: deliveryTypes.either, freightType: freightTypes.free, fixedFreight: null },
    { deliveryType: deliveryTypes.either, freightType: freightTypes.fixed, fixedFreight: 6 },
    { deliveryType: deliveryTypes.courier, freightType: freightTypes.fixed, fixedFreight: 8 },
    { deliveryType: deliveryTypes.pickup, freightType: freightTypes.notSent, fixedFreight: null },
  ] as const

  const books = rows(listingTexts).map(([name = '', description = '', share, condition], index) => {
    const title = titleNamed(db, name)
    return {
      listingType: listingTypes.book,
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
        type: bundleKinds[Number(kind) - 2],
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
    const isToys = listing.listingType === listingTypes.toys
    const isOther = listing.listingType === listingTypes.other
    const store = random.pick(db.personalBookstores.slice(0, sellers.length))
    return {
      id: newId('XZ', random),
      bookstoreId: store.id,
      sellerUserId: store.ownerUserId,
      ...listing,
      bookQuantity: isToys || isOther ? 0 : pieces,
      toyQuantity: isToys ? pieces : 0,
      otherQuantity: isOther ? pieces : 0,
      ...random.pick(deliveries),
      editionInfo: '',
      supportBookCoupon: 0,
      stock: 1,
      productImages: JSON.stringify(productImages),
      listingStatus: listingStatus.selling,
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
