import { get, paged } from '../framework/routes'
import { titleOf } from '../records/titles'

/** The copies that a reader has shared, the latest first. */
get('/client/bookShare/bookShareItemsQueryByOtherUser', ({ db, fields }) =>
  paged(
    db.copies
      .filter(({ shareUserId }) => shareUserId === fields.userId)
      .sort((one, other) => other.shareTime.localeCompare(one.shareTime))
      .map(({ id, categoryId, loanTimes }) => {
        const { categoryName, author, smallImgId, frontImgId } = titleOf(db, categoryId)!
        // 2: the title is still being photographed.
        const categoryStatus = smallImgId || loanTimes ? 3 : 2
        return {
          id,
          categoryId,
          categoryName,
          author,
          smallImgId,
          frontImgId,
          categoryStatus,
          borrowingTimes: loanTimes,
        }
      }),
    fields,
  ),
)
