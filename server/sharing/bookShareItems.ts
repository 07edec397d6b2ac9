import { get, paged } from '../framework/routes'
import { titleOf } from '../records/titles'
import { categoryStatusOf } from './sharedCopies'

/** The copies that a reader has shared, the latest first. */
get('/client/bookShare/bookShareItemsQueryByOtherUser', ({ db, fields }) =>
  paged(
    db.copies
      .filter(({ shareUserId }) => shareUserId === fields.userId)
      .sort((one, other) => other.shareTime.localeCompare(one.shareTime))
      .map((copy) => {
        const { id, categoryId, loanTimes } = copy
        const { categoryName, author, smallImgId, frontImgId } = titleOf(db, categoryId)!
        return {
          id,
          categoryId,
          categoryName,
          author,
          smallImgId,
          frontImgId,
          categoryStatus: categoryStatusOf(db, copy),
          borrowingTimes: loanTimes,
        }
      }),
    fields,
  ),
)
