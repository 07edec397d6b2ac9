/*
 * Answers one page of a feed that mixes several kinds of records, newest first. A source for each
 * kind turns the matching records into small entries with an id and a time. The entries that lie
 * past the reader's cursor for their kind are merged, sorted and cut to one page, and only then
 * made into items. The cursors come with the request, built from items sent before, so nothing
 * about a reader's place is stored here. The first page of the unfiltered feed gets the operator's
 * items on top of the page size.
 */
import { isActivityIn } from '@/activities/shared/activityStatus'
import { noteTypes, type NoteType } from '@/knowledge/shared/noteTypes'
import { isPrivate, isPublic, isRejected } from '@/shell/cards/knowledgeCards'
import { isListingIn } from '@/shell/cards/studyListing'
import {
  feedTypes,
  type FeedType,
  type WaterfallFields,
  type WaterfallItem,
} from '@/shell/feed/homeWaterfall'
import { randomOf } from '../framework/random'
import type { Db } from '../framework/records'
import { get } from '../framework/routes'
import { timeOf, timeText } from '../framework/time'
import { mayRead, type Post } from '../knowledge/posts'
import { stockOf } from '../records/copies'
import { momentOf } from '../records/posts'
import { inRegion } from '../records/regions'
import type { BookCategory } from '../records/titles'
import { faceOf } from '../records/users'
import { isTrading } from '../study/studies'

const pageSize = 20

/** One thing that can come in the feed; the item itself is made when its turn has come. */
interface Entry {
  id: string
  /** Milliseconds. */
  time: number
  item: () => Omit<WaterfallItem, 'id' | 'type'>
}

type Fields = Record<string, string>
type Kind = Exclude<FeedType, typeof feedTypes.picture | typeof feedTypes.highlight>

/**
 * The middle part of the request's field names: 'Note' stands for `lastQueryNoteLastActiveTime`
 * and `lastQueryNoteActiveSortUid`. The spelling has to stay equal to what the app sends,
 * 'CateGory' included. Listings are left out because their cursor uses field names of another
 * form.
 */
const cursorNames: Record<Exclude<Kind, typeof feedTypes.listing>, string> = {
  [feedTypes.activity]: 'Activity',
  [feedTypes.title]: 'CateGory',
  [feedTypes.note]: 'Note',
  [feedTypes.review]: 'Review',
  [feedTypes.excerpt]: 'Snippet',
  [feedTypes.clockIn]: 'Punch',
  [feedTypes.audiobook]: 'Recording',
  [feedTypes.goods]: 'Product',
}

/** Posts that may be seen: the public ones, in a pavilion also those of its circle, in an organisation only its own. */
const visible =
  (db: Db, { warehouseCode, organizeId, comment = '' }: Fields, reader?: string) =>
  (post: Post & { comment: string; privacyScope: string }) => {
    // A post keeps the circle that it was written in, also when its author makes it private.
    if (isPrivate(post) || !mayRead(db, reader, post)) return false
    const scope = warehouseCode || organizeId
    // With an organisation the second half is closed, so even a public post needs the matching
    // scope. In pavilion '001' a public post passes whatever its scope is, and a post for a circle
    // passes only with scope '001'.
    const open = (scope && post.privacyScope === scope) || (!organizeId && isPublic(post))
    return open && !isRejected(post) && post.comment.includes(comment)
  }

/**
 * Takes the note type first, so that reading notes and excerpts, which lie in the same list,
 * become two sources.
 */
const notes = (noteType: NoteType) => (db: Db, fields: Fields, reader?: string) =>
  db.bookNotes
    .filter((note) => note.noteType === noteType)
    .filter(visible(db, fields, reader))
    .map(({ id, updateTime, imageId, comment, categoryName, userId }): Entry => {
      const extendFields = { imageId, comment, categoryName, ...faceOf(db, userId) }
      return { id, time: timeOf(updateTime), item: () => ({ extendFields }) }
    })

/**
 * The entries come unsorted and without a limit; the route orders and cuts them. The keys also
 * serve as the list of kinds when a request names none.
 */
const sources: Record<Kind, (db: Db, fields: Fields, reader?: string) => Entry[]> = {
  // A pavilion's code replaces the filter by region; the two are not combined.
  [feedTypes.activity]: (db, { warehouseCode, regionId = '' }) =>
    db.activities
      .filter((activity) =>
        warehouseCode ? activity.warehouseCode === warehouseCode : inRegion(activity.countyCode, regionId),
      )
      .filter((activity) => isActivityIn(activity, 'open', 'signUpOver'))
      .map((activity) => ({
        id: activity.id,
        time: timeOf(activity.createTime),
        item: () => ({ extendFields: activityFields(activity) }),
      })),
  // A title comes up again with each copy that is shared.
  [feedTypes.title]: (db, { regionId = '' }) => {
    const stocked = copiesByTitle(db, regionId)
    return db.titles.flatMap((title) => {
      // A title without a copy in the region has no times and is dropped by `flatMap`. An array in
      // the map has at least one copy, so `Math.max` gets a value: copies shared on 1 and 9 March
      // put the title at 9 March.
      const times = stocked.get(title.id)?.map(({ shareTime }) => timeOf(shareTime))
      return times ? { id: title.id, time: Math.max(...times), item: () => titleItem(title, stocked) } : []
    })
  },
  [feedTypes.note]: notes(noteTypes.reading),
  [feedTypes.review]: (db, fields, reader) =>
    db.bookReviews.filter(visible(db, fields, reader)).map((review) => ({
      id: review.id,
      time: timeOf(review.createTime),
      item: () => {
        const { comment, rating, smallImgId: imageId, categoryName, author } = review
        return {
          imageId,
          categoryName,
          author,
          extendFields: { comment, rating, ...faceOf(db, review.userId) },
        }
      },
    })),
  [feedTypes.excerpt]: notes(noteTypes.excerpt),
  [feedTypes.clockIn]: (db, fields, reader) =>
    db.clockIns.filter(visible(db, fields, reader)).map((clockIn) => ({
      id: clockIn.id,
      time: timeOf(clockIn.createTime),
      item: () => {
        const { imageId, comment, bookName, readTime, userId } = clockIn
        return { extendFields: { imageId, comment, bookName, readTime, ...faceOf(db, userId) } }
      },
    })),
  // The time is worked out from the id, the place in the list and the number of recordings. It has
  // to be the same for each request, or the cursor would skip or repeat recordings.
  [feedTypes.audiobook]: (db) =>
    db.recordings.map((recording, index, all) => ({
      id: recording.id,
      time: timeOf(momentOf(db, randomOf(recording.id), index, all.length)),
      item: () => {
        const { recordImage, categoryName, author, audioId, audioDuration } = recording
        const extendFields = { recordImage, audioId, audioDuration, categoryName, author }
        return { imageId: recordImage, categoryName, author, extendFields }
      },
    })),
  [feedTypes.goods]: (db) =>
    db.products.map((product) => ({
      id: product.id,
      time: timeOf(product.createTime),
      item: () => {
        const { productImages: imageId, productName, cashPrice, pointsRequired, isPointsExchange } = product
        return { imageId, productName, extendFields: { cashPrice, pointsRequired, isPointsExchange } }
      },
    })),
  [feedTypes.listing]: (db) =>
    db.studyListings
      .filter((listing) => isListingIn(listing, 'selling') && listing.stock > 0)
      .flatMap((listing) => {
        const study = db.personalBookstores.find(({ id }) => id === listing.bookstoreId)
        if (!study || !isTrading(study)) return []
        const { salePrice, originalPrice, conditionLevel, deliveryType, freightType, fixedFreight } = listing
        const { bookstoreName, avatarImageId: bookstoreAvatar } = study
        // Goes out as plain milliseconds and is also the entry's time, so that the cursor that
        // comes back can be compared without reading a date.
        const cursorTime = timeOf(listing.createTime)
        const extendFields = {
          cursorTime,
          salePrice,
          originalPrice,
          conditionLevel,
          deliveryType,
          freightType,
          fixedFreight,
          bookstoreName,
          bookstoreAvatar,
        }
        const item = () => ({ imageId: listing.productImages, productName: listing.title, extendFields })
        return { id: listing.id, time: cursorTime, item }
      }),
}

function activityFields(activity: Db['activities'][number]): WaterfallFields {
  const { activityName, coverImageId, promotionImage, activityTime, registrationForm, registrationFeeType } =
    activity
  return { activityName, coverImageId, promotionImage, activityTime, registrationForm, registrationFeeType }
}

/**
 * Groups the region's copies by title. A title without any has no key, and callers use that to
 * leave it out.
 */
function copiesByTitle(db: Db, regionId: string) {
  const all = new Map<string, Db['copies']>()
  for (const copy of db.copies) {
    if (!inRegion(copy.openCityId, regionId)) continue
    const known = all.get(copy.categoryId)
    if (known) known.push(copy)
    else all.set(copy.categoryId, [copy])
  }
  return all
}

/**
 * `copies` is already limited to the region, so the stock figures count only what the reader can
 * get there.
 */
function titleItem(title: BookCategory, copies: Map<string, Db['copies']>) {
  const { categoryName, author, smallImgId, frontImgId, rent, discount, defaultDiscount, secondPrice } = title
  const extendFields = {
    categoryName,
    author,
    smallImgId,
    frontImgId,
    rent,
    discount,
    defaultDiscount,
    secondPrice,
    ...stockOf(copies.get(title.id) ?? []),
  }
  return { categoryName, author, extendFields }
}

/** Only what comes after the last item that the reader has got of a kind. */
function after(kind: Kind, fields: Fields) {
  // These two tabs send their place where that of the titles stands.
  const isAlone = Number(fields.homeWaterfallType) === kind
  const sendsTitlesPlace = isAlone && (kind === feedTypes.audiobook || kind === feedTypes.goods)
  // An empty name marks a listing, whose cursor is a number and an id under names of their own.
  const name = kind === feedTypes.listing ? '' : cursorNames[sendsTitlesPlace ? feedTypes.title : kind]
  // Undefined means that the reader has no place yet, so every entry passes. For a listing a
  // missing, unreadable or zero time counts as that too.
  const time = name
    ? momentIn(fields[`lastQuery${name}LastActiveTime`])
    : Number(fields.lastQueryPersonalListingTime) || undefined
  const id = (name ? fields[`lastQuery${name}ActiveSortUid`] : fields.lastQueryPersonalListingId) ?? ''
  // Has to follow the same order as the sort in the route: later times first, and the greater id
  // first at equal times. After id "B" at time 100 come "A" at 100 and everything at 99, while "C"
  // at 100 was sent before. Without an id, entries at exactly the cursor's time are left out.
  return (entry: Entry) =>
    time === undefined || entry.time < time || (entry.time === time && Boolean(id) && entry.id < id)
}

/** "2024-3-5 8:4:9.07" */
function momentIn(text = '') {
  // The parts need no leading zeros: the example gives 2024, 3, 5, 8, 4 and 9.07. The month is
  // lowered by one because `Date` counts months from 0.
  const [year, month, day, hours, minutes, seconds] = text.split(/[- :]/).map(Number)
  // Empty text gives 0 and an unreadable year gives NaN; both mean that there is no cursor.
  if (!year) return undefined
  // 9.07 seconds are added as 9070 milliseconds. Rounding removes floating-point remainders, which
  // would make the test for equal times in `after` fail.
  return new Date(year, month! - 1, day, hours, minutes).getTime() + Math.round(seconds! * 1000)
}

/** What the operator puts among the newest on the first page: a title of the day and the month's campaign. */
function highlights(db: Db, regionId: string): WaterfallItem[] {
  const stocked = copiesByTitle(db, regionId)
  const best = db.titles
    .filter(({ id }) => stocked.has(id))
    .toSorted((one, other) => other.aiRating - one.aiRating)
  // The day of the month picks one of the twelve best rated: on the 15th with 30 titles, 15 % 12 =
  // 3 takes the fourth. Without titles the index is NaN and `title` undefined, so only the
  // campaign is left.
  const title = best[new Date().getDate() % Math.min(best.length, 12)]
  const campaign: WaterfallFields = {
    activityName: '每月阅读福利：领一张借书券',
    coverImageId: 'scene-4',
    activitySource: 'operate',
    url: 'reading_benefit',
    // Without registration.
    registrationForm: 3,
  }
  return [
    ...(title ? [{ id: title.id, type: feedTypes.highlight, ...titleItem(title, stocked) }] : []),
    { id: 'reading-benefit', type: feedTypes.activity, extendFields: campaign },
  ]
}

/** Everything that is new, of all kinds or of the asked ones, in one order. */
get('/client/homeWaterfall/query', ({ db, visitor, fields }) => {
  const { homeWaterfallType, homeWaterfallTypeArr, regionId = '' } = fields
  // A single type wins over the list. Empty text counts as not given, so both then fall through to
  // all kinds.
  const asked = (homeWaterfallType || homeWaterfallTypeArr || Object.keys(sources).join(','))
    .split(',')
    .map(Number) as Kind[]
  // A number without a source adds nothing. The cut to a page has to wait until after the sort,
  // since the newest entries may all be of one kind. Equal times are ordered by id, so that pages
  // don't depend on the order of the records.
  const newest = asked
    .flatMap((type) =>
      (sources[type]?.(db, fields, visitor?.userId) ?? [])
        .filter(after(type, fields))
        .map((entry) => ({ ...entry, type })),
    )
    .sort((one, other) => other.time - one.time || (one.id < other.id ? 1 : -1))
    .slice(0, pageSize)

  const waterfallItems = newest.map(({ id, type, time, item }): WaterfallItem => {
    const { extendFields, ...rest } = item()
    // These two values are what the reader sends back as the cursor for this kind. A listing
    // already carries its `cursorTime`.
    const place = type === feedTypes.listing ? {} : { lastActiveTime: timeText(time), activeSortUid: id }
    return {
      id,
      type,
      ...rest,
      extendFields: { ...extendFields, ...place },
    }
  })
  const isStart =
    fields.pageNum === '1' && !homeWaterfallType && !homeWaterfallTypeArr && !fields.warehouseCode
  // The items go in at index 1 and 5: a page a b c d e becomes a H b c d C e. Without a title of
  // the day the campaign takes index 1. They carry no `lastActiveTime`.
  if (isStart)
    highlights(db, regionId).forEach((item, index) => waterfallItems.splice(1 + index * 4, 0, item))
  return { waterfallItems }
})
