import { expect, test } from 'vitest'
import { placeAfter, startOfPosts } from './knowledgePlace'

test('each kind of post goes on after its last one', () => {
  const item = (type: 3 | 6 | 7, activeSortUid: string, lastActiveTime = '2024-03-05T09:07:03.045') => ({
    id: activeSortUid,
    type,
    extendFields: { activeSortUid, lastActiveTime },
  })
  const first = placeAfter(startOfPosts(), [
    item(3, 'a'),
    item(7, 'p', '2024-03-05 19:17:13'),
    item(3, 'b', '2023-12-01T10:00:00.007'),
  ])
  expect(first).toMatchObject({
    preTotal: 3,
    lastQueryNoteLastActiveTime: '2023-12-1 10:0:0.007',
    lastQueryNoteActiveSortUid: 'b',
    lastQueryPunchLastActiveTime: '2024-3-5 19:17:13.000',
    lastQueryReviewLastActiveTime: '',
  })
  expect(placeAfter(first, [item(6, 'c')])).toMatchObject({
    preTotal: 4,
    lastQueryNoteActiveSortUid: 'b',
    lastQuerySnippetLastActiveTime: '2024-3-5 9:7:3.045',
  })
})
