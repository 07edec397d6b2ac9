// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { decodeEntities, paragraphsOf } from './detail/paragraphs'
import { postKinds, readEntry } from '../shared/detail/postKinds'
import { withUnlinkedFirst } from './lists/bookGroups'

// A `scene` lacks the kind's prefix, which is put in front: "7" gives "BN7", "BR7" or "BL7", and
// wins over `chuanid`. The last column is 1 for a scene or a share.
it.each([
  ['notes', { chuanid: 'BN1' }, 'BN1', 0],
  ['write', { scene: '7', chuanid: 'BN1' }, 'BN7', 1],
  ['picture', { chuanid: '', id: 'BN2', from: 'share' }, 'BN2', 1],
  ['review', { chuanbenid: 'BR1', chuanid: 'a title', from: 'bookdetails' }, 'BR1', 0],
  ['review', { scene: '7' }, 'BR7', 1],
  ['shudan', { scene: '7' }, 'BL7', 1],
] as const)('the page of %s opened with %o shows %s', (type, query, id, scene) => {
  expect(readEntry(postKinds[type], query)).toEqual({ id, scene })
})

// One pass turns "&amp;lt;" into "&lt;" and no further. Unknown names and numbers above 0x10ffff
// stay as written.
it.each([
  ['&lt;b&gt; &amp;lt;', '<b> &lt;'],
  ['&#20070;&#x1F4D6;', '书📖'],
  ['?a=1&copy=2 &constructor; &#99999999;', '?a=1&copy=2 &constructor; &#99999999;'],
])('decodes %s once', (text, plain) => expect(decodeEntities(text)).toBe(plain))

it('keeps the stanzas of a poem, with their lines and spaces', () => {
  // The line holding just a space still separates, and the first line keeps its indent.
  expect(paragraphsOf('\n  一\r\n 二\n\n \n三  四\n')).toEqual(['  一\n 二', '三  四'])
})

it('gathers the notes without a book in a first group', () => {
  const book = { categoryId: 'C1', categoryCount: 1 }
  // A null and an absent id both mean no book, and the text "2" is added as a number: 2 + 3 = 5.
  expect(withUnlinkedFirst([{ categoryId: null, categoryCount: '2' }, book, { categoryCount: 3 }])).toEqual([
    { categoryId: '', categoryName: '未关联图书', categoryCount: 5 },
    book,
  ])
})
