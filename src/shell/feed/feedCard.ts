import { imageAddress } from '@/foundation/format/images'
import { mapPersonalStudyFeed } from '../cards/studyListing'
import { feedTypes, type FeedType, type WaterfallFields, type WaterfallItem } from './homeWaterfall'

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
    case feedTypes.activity: {
      const image = fields.coverImageId || fields.promotionImage
      return { ...card, imgUrl: imageAddress(image), title: fields.activityName ?? '' }
    }
    case feedTypes.title:
    case feedTypes.highlight: {
      const image = fields.smallImgId || fields.frontImgId
      return { ...card, imgUrl: imageAddress(image), title: fields.categoryName || card.categoryName }
    }
    case feedTypes.review:
      return { ...card, imgUrl: imageAddress(item.imageId), title: fields.comment ?? '' }
    case feedTypes.audiobook:
      return { ...card, imgUrl: imageAddress(fields.recordImage || item.imageId), title: card.categoryName }
    case feedTypes.goods:
      return { ...card, imgUrl: imageAddress(item.imageId), title: item.productName ?? '' }
    case feedTypes.listing: {
      const { imgUrl, title, ...study } = mapPersonalStudyFeed(item)
      return { ...card, imgUrl, title: title ?? '', study }
    }
    default:
      return { ...card, imgUrl: imageAddress(fields.imageId), title: postTitle(type, fields) }
  }
}

function postTitle(type: FeedType, { comment, categoryName, bookName, readTime }: WaterfallFields) {
  if (comment) return comment
  if (type === feedTypes.excerpt) return categoryName ? `-摘自《${categoryName}》` : ''
  if (type !== feedTypes.clockIn || !bookName || !readTime) return ''
  const books = String(bookName).split('@@@@').filter(Boolean)
  const named = books.map((book) => (/《.*》/.test(book) ? book : `《${book}》`))
  return `阅读${named.join('，')} ${readTime}分钟`
}
