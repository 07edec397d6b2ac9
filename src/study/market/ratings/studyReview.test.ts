import { expect, test } from 'vitest'
import { mapReview, mapSummary, parseList } from './studyReview'

test.each([
  [null, 1, '非常不满意'],
  ['好', 1, '非常不满意'],
  [5, 3, '一般'],
  ['7', 4, '比较满意'],
  [9, 5, '非常满意'],
  [14, 5, '非常满意'],
])('a score of %s gives %i stars', (overallScore, stars, scoreText) => {
  expect(mapReview({ overallScore })).toMatchObject({ stars, scoreText })
})

test.each([
  ['描述相符, 沟通顺畅,', ['描述相符', '沟通顺畅']],
  ['["保存良好"]', ['保存良好']],
  ['5', []],
  ['', []],
  [null, []],
])('the tags in %j', (value, tags) => expect(parseList(value)).toEqual(tags))

test('the summary rounds its score and shares out the bars', () => {
  const rating = mapSummary({ ratingScore: 8.75, ratingCount: '4', distribution: { 5: 3, 2: 1 } })
  expect(rating).toMatchObject({ score: '8.8', stars: 4 })
  expect(rating.rows.map(({ percent }) => percent)).toEqual([75, 0, 0, 25, 0])
  const unrated = mapSummary({ distribution: { 5: 1 } })
  expect([unrated.score, unrated.stars, unrated.rows[0]!.percent]).toEqual(['0.0', 0, 0])
})
