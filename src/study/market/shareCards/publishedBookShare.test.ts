import { expect, test } from 'vitest'
import { publishedBookShare } from './publishedBookShare'

test.each([
  ['《活着》', 25, '《活着》转卖中，¥25，来看看吧'],
  ['活着', '9.90', '《活着》转卖中，¥9.9，来看看吧'],
  ['活着', 100, '《活着》转卖中，¥100，来看看吧'],
  [null, null, '《未命名图书》转卖中，¥0，来看看吧'],
])('one book: %s at %s', (name, price, title) => {
  const path = '/pagesstudy/pages/productDetail?from=share&id=a%26b'
  expect(publishedBookShare([{ id: 'a&b', name, price }], {}, '')).toEqual({ title, path, imageUrl: '' })
})

test('several books lead to the storefront', () => {
  expect(publishedBookShare(Array(5).fill({}), { userId: 'U1' }, 'blob:1')).toEqual({
    title: '我的书房新上架了5本书，来挑挑吧',
    path: '/pageshome/pages/other/persionCenter?from=share&userId=U1&inviterShareBookNo=',
    imageUrl: 'blob:1',
  })
})
