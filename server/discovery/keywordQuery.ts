import { get } from '../framework/routes'

/** Words that go on from what has been typed: titles, series and authors. */
get('/client/keywordQuery/queryKeywordLike', ({ db, fields }) => {
  const typed = fields.keyword.trim().toLowerCase()
  if (!typed) return []
  const words = db.titles.flatMap(({ categoryName, seriesName, author }) => [
    categoryName,
    seriesName,
    author,
  ])
  const place = (word: string) => word.toLowerCase().indexOf(typed)
  return [...new Set(words)]
    .filter((word) => place(word) >= 0)
    .sort((one, other) => place(one) - place(other) || one.length - other.length)
    .slice(0, 10)
    .map((keyword, index) => ({ id: index + 1, keyword }))
})

/** What is recommended to somebody who doesn't know what to search for. */
get('/client/keywordQuery/queryKeyword', () =>
  ['红楼梦', '鲁迅', '小王子', '史记', '老舍', '瓦尔登湖'].map((keyword) => ({ keyword })),
)
