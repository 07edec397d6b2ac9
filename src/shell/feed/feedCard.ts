import { imageAddress } from '@/foundation/format/images'
import { mapPersonalStudyFeed } from '../cards/studyListing'
import type { FeedType, WaterfallFields, WaterfallItem } from './homeWaterfall'

/** An item of the feed as its card shows it. */
export interface FeedCard {
  id: string
  type: FeedType
  extendFields: WaterfallFields
  /** The picture's address; empty when there is none. */
  imgUrl: string
  title: string
  categoryName: string
  author: string
  /** Only for listings. */
  study?: Pick<
    ReturnType<typeof mapPersonalStudyFeed>,
    'salePrice' | 'originalPrice' | 'condition' | 'delivery' | 'bookstoreName' | 'bookstoreAvatar'
  >
}

/** A title can also be highlighted, with the same id. */
export const cardKey = ({ type, id }: FeedCard) => `${type}-${id}`

export function toFeedCard(item: WaterfallItem): FeedCard {
  const type = Number(item.type) as FeedType
  const fields = item.extendFields ?? {}
  const card = {
    id: item.id,
    type,
    extendFields: fields,
    categoryName: item.categoryName || fields.categoryName || '',
    author: item.author || fields.author || '',
  }
  switch (type) {
    case 1: {
      const image = fields.coverImageId || fields.promotionImage
      return { ...card, imgUrl: imageAddress(image), title: fields.activityName ?? '' }
    }
    case 2:
    case 8: {
      const image = fields.smallImgId || fields.frontImgId
      return { ...card, imgUrl: imageAddress(image), title: fields.categoryName || card.categoryName }
    }
    case 4:
      return { ...card, imgUrl: imageAddress(item.imageId), title: fields.comment ?? '' }
    case 9:
      return { ...card, imgUrl: imageAddress(fields.recordImage || item.imageId), title: card.categoryName }
    case 10:
      return { ...card, imgUrl: imageAddress(item.imageId), title: item.productName ?? '' }
    case 11: {
      const { imgUrl, title, ...study } = mapPersonalStudyFeed(item)
      return { ...card, imgUrl, title: title ?? '', study }
    }
    default:
      return { ...card, imgUrl: imageAddress(fields.imageId), title: postTitle(type, fields) }
  }
}

function postTitle(type: FeedType, { comment, categoryName, bookName, readTime }: WaterfallFields) {
  if (comment) return comment
  if (type === 6) return categoryName ? `-摘自《${categoryName}》` : ''
  if (type !== 7 || !bookName || !readTime) return ''
  const books = String(bookName).split('@@@@').filter(Boolean)
  const named = books.map((book) => (/《.*》/.test(book) ? book : `《${book}》`))
  return `阅读${named.join('，')} ${readTime}分钟`
}
