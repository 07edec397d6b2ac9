import { imageAddress, imageAddresses } from '@/foundation/format/images'
import { parseRecord } from '@/foundation/format/json'
import { trimmed } from '@/foundation/format/text'
import { onefixed } from '@/foundation/money'
import { isListingIn, listingCondition, listingTypes, type Listing } from '@/shell/cards/studyListing'
import { detailDeliveryText } from '../../common/deliveryTexts'
import { sellerIdOf } from '../../common/listingRules'
import { isHidden, isStudyIn, mayTrade, type PublicStudy } from '../../shared/personalBookstore'

function packageTags(packageContent: Listing['packageContent']): unknown[] {
  const tags = parseRecord<{ tags?: unknown }>(packageContent)?.tags
  return Array.isArray(tags) ? tags : []
}

/** The tags of a bundle; without any, the words of its remark. */
function parseDescriptionTags(packageContent: Listing['packageContent'], remark: string) {
  const tags = packageTags(packageContent)
  return [...new Set((tags.length ? tags : remark.split(/[、,，]/)).map(trimmed).filter(Boolean))]
}

export function mapListing(listing: Listing) {
  const singleBook = Number(listing.listingType) === listingTypes.book
  const images = imageAddresses(listing.productImages)
  const conditionRemark = trimmed(listing.conditionRemark)
  const descriptionTags = singleBook ? [] : parseDescriptionTags(listing.packageContent, conditionRemark)
  const originalPrice = Number(listing.originalPrice) || 0
  return {
    id: listing.id ?? '',
    bookCategoryId: listing.bookCategoryId || '',
    isbn: listing.isbnCode || '',
    editionInfo: listing.editionInfo || '',
    bookstoreId: listing.bookstoreId || '',
    sellerUserId: sellerIdOf(listing),
    name: listing.title || '闲置商品',
    price: Number(listing.salePrice) || 0,
    originalPrice,
    fixedPrice: originalPrice,
    cover: images[0] ?? '',
    images,
    conditionName: listingCondition(listing.conditionLevel),
    conditionRemark,
    descriptionTags,
    delivery: detailDeliveryText(listing),
    roomName: '个人书房',
    roomAvatar: '',
    author: listing.author || '',
    publisher: listing.publisher || '',
    type: singleBook ? '图书' : '其它',
    singleBook,
    listingType: listing.listingType,
    listingStatus: Number(listing.listingStatus),
    platformOffReason: listing.platformOffReason || '',
    stock: Number(listing.stock) || 0,
    freightType: listing.freightType,
    fixedFreight: listing.fixedFreight || 0,
    description: trimmed(listing.description) || (descriptionTags.length ? '' : conditionRemark),
  }
}

export function mapBookstore({ bookstore, distanceKm }: PublicStudy) {
  const { bookstoreName, avatarImageId } = bookstore ?? {}
  return {
    bookstoreAvailable: isStudyIn(bookstore, 'open') && mayTrade(bookstore) && !isHidden(bookstore),
    roomName: bookstoreName || '个人书房',
    roomAvatar: imageAddress(avatarImageId),
    distance: (distanceKm ?? '') === '' ? '' : `${onefixed(distanceKm)}km`,
  }
}

export type ShownStudy = ReturnType<typeof mapBookstore>

/** A listing as its page shows it, with its study's fields once they have been read. */
export type ShownListing = ReturnType<typeof mapListing> & Partial<ShownStudy>

/** A study that couldn't be read counts as open. */
export const isOffShelf = (listing: ShownListing) =>
  listing.bookstoreAvailable === false || !isListingIn(listing, 'selling') || listing.stock < 1
