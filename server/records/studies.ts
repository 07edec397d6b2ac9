import type { StudyListing } from '@/shell/cards/studyListing'
import { newId } from '../framework/ids'
import { records } from '../framework/records'
import { bookPhoto, thingPhoto } from '../pictures/still'
import { momentOf } from './posts'
import { bundleList, listingTexts } from './postTexts'
import { titleNamed } from './titles'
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
  regionId: string
  addressDetail: string
  latitude: number
  longitude: number
  /** 1 open, 2 resting, 3 closed */
  businessStatus: 1 | 2 | 3
  /** Above 1 the platform restricts it. */
  riskStatus: number
  /** 0 to 10; 0 without a rating */
  ratingScore: number
  completedOrderCount: number
}

const owners = ['U1002', 'U1004', 'U1005', 'U1006', 'U1007', 'U1009', 'U1011']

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
      regionId: openCityId,
      addressDetail: `${address}附近`,
      latitude: latitude + random() / 100,
      longitude: longitude + random() / 100,
      businessStatus: 1,
      riskStatus: 1,
      ratingScore: random.int(84, 100) / 10,
      completedOrderCount: random.int(1, 60),
    }
  }),
)

const rows = (text: string) =>
  text
    .trim()
    .split('\n')
    .map((line) => line.split('|'))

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
      title: name,
      author: title.author,
      publisher: title.publisher,
      pieces: 1,
      conditionLevel: Number(condition),
      description,
      originalPrice: title.fixedPrice,
      salePrice: Math.max(5, Math.round(title.fixedPrice * Number(share))),
      productImages: [keepPicture(db, `listing-${index + 1}`, () => bookPhoto(title, `listing-${index}`))],
    }
  })
  const bundles = rows(bundleList).map(
    ([title = '', price, original, kind, pieces, drawing = ''], index) => ({
      listingType: Number(kind) as 2 | 3 | 4,
      bookCategoryId: null,
      title,
      author: '',
      publisher: '',
      pieces: Number(pieces),
      conditionLevel: random.int(1, 3),
      description: title,
      originalPrice: Number(original),
      salePrice: Number(price),
      productImages: [keepPicture(db, `bundle-${index + 1}`, () => thingPhoto(drawing, index))],
    }),
  )

  const all = random.some([...books, ...bundles], books.length + bundles.length)
  return all.map(({ productImages, pieces, ...listing }, index): StudyListing => {
    const store = random.pick(db.personalBookstores)
    return {
      id: newId('XZ', random),
      bookstoreId: store.id,
      sellerUserId: store.ownerUserId,
      ...listing,
      bookQuantity: listing.listingType < 3 ? pieces : 0,
      toyQuantity: listing.listingType === 3 ? pieces : 0,
      otherQuantity: listing.listingType === 4 ? pieces : 0,
      ...random.pick(deliveries),
      stock: 1,
      productImages: JSON.stringify(productImages),
      listingStatus: 1,
      createTime: momentOf(db, random, index, all.length),
    }
  })
})
