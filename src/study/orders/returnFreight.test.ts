import { beforeEach, expect, test, vi } from 'vitest'
import { estimateReturnFreight, type ReturnFreightInputs } from './returnFreight'

const server = vi.hoisted(() => ({
  answers: {} as Record<string, object>,
  asked: {} as Record<string, object>,
}))

vi.mock('@/foundation/request', () => ({
  success: (reply?: object) => !!reply,
  async getData(path: string, fields: object) {
    const name = path.split('/').pop()!
    server.asked[name] = fields
    return server.answers[name] && { data: server.answers[name] }
  },
}))

const inputs = {
  order: { addressCodes: '11,1101,110101' },
  bookstore: { provinceCode: '37', regionId: 370102 },
  item: { listingId: 'XZ1', productWeight: 9 },
  quantity: 3,
}

beforeEach(() => {
  server.asked = {}
  server.answers = {
    detail: { productWeight: 0.1115, listingType: 1, bookCategoryId: 'BJ1' },
    bookCategoryDetail: { fixedPrice: 19.9 },
    queryByAddress: { realTransFee: 0, transFee: 12 },
  }
})

test('the outbound freight answers without a request', async () => {
  const estimate = await estimateReturnFreight({ order: { actualTransFee: 0, freightAmount: '8' } })
  expect([estimate, server.asked]).toEqual([{ amount: '8.00', source: 'outbound' }, {}])
})

test('the listing’s weight is quoted from the buyer to the study, and a quote of 0 counts', async () => {
  expect(await estimateReturnFreight(inputs)).toEqual({ amount: '0.00', source: 'calculated' })
  expect(server.asked).toEqual({
    detail: { listingId: 'XZ1', status: false },
    queryByAddress: {
      startProvinceCode: '11',
      endProvinceCode: '37',
      regionId: 370102,
      type: 'order',
      numType: 3,
      bookNum: 0.335,
    },
  })
})

test('a book without a weight is quoted by its list price', async () => {
  server.answers.queryByAddress = { transFee: '12' }
  const given = { ...inputs, item: { categoryId: 'BJ1' }, pickupAddress: { provinceCode: '31' } }
  expect((await estimateReturnFreight(given))?.amount).toBe('12.00')
  expect(server.asked.queryByAddress).toMatchObject({ startProvinceCode: '31', numType: 4, bookNum: 59.7 })
})

test.each<[string, ReturnFreightInputs, object?]>([
  ['half a piece', { quantity: 1.5 }],
  ['no start', { order: {} }],
  ['no end', { bookstore: null }],
  ['a bundle without a weight', { item: { listingType: 2, categoryId: 'BJ1' } }],
  ['an unread listing', {}, { detail: undefined }],
  ['no list price', { item: { categoryId: 'BJ1' } }, { bookCategoryDetail: { fixedPrice: 0 } }],
  ['no answer to the quote', {}, { queryByAddress: undefined }],
  ['a blank quote', {}, { queryByAddress: { transFee: ' ' } }],
  ['a negative quote', {}, { queryByAddress: { transFee: -1 } }],
])('%s gives no estimate', async (_, given, answers) => {
  Object.assign(server.answers, answers)
  expect(await estimateReturnFreight({ ...inputs, ...given })).toBeUndefined()
})
