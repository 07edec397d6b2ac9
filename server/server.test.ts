import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { paged } from './framework/routes'
import { daysFromNow } from './framework/time'
import { createLocalServer, type LocalServer } from './index'
import { withCheckDigit } from './records/titles'
import { financeOf } from './records/users'

let server: LocalServer
let address: string

beforeEach(async () => {
  server = createLocalServer({ log: false })
  address = await server.listen()
})

afterEach(() => server.close())

interface Data {
  userId: string
  token: string
  mobile: string
  couponInfoResult?: object
  list: { id: string }[]
  total: number
  orderId: string
  tradeNo: string
  prepay_id: string
  payStatus: string
  imageId: string
}

interface Reply {
  status: number
  resultCode: string
  resultDes: string
  data: Data
}

/** Sends JSON, or a form, or nothing at all (a GET). */
async function ask(path: string, body?: object, token = ''): Promise<Reply> {
  const form = body instanceof FormData || body instanceof URLSearchParams
  const answer = await fetch(address + path, {
    method: body ? 'POST' : 'GET',
    headers: {
      authorization: `Bearer ${token}`,
      ...(body && !form && { 'content-type': 'application/json' }),
    },
    body: body && (form ? (body as FormData) : JSON.stringify(body)),
  })
  return { status: answer.status, ...((await answer.json()) as Omit<Reply, 'status'>) }
}

async function login(mobile: string, prizeId = '') {
  await ask('/client/shortMessage/sendShortMessage', { type: 1, mobile })
  const authData = server.sentCodes[mobile]
  return (await ask('/client/login', { loginType: 1, accounts: mobile, authData, prizeId })).data
}

describe('login', () => {
  it('takes a code once and greets a new user with a coupon', async () => {
    const mobile = '13712345678'
    const wrong = await ask('/client/login', { loginType: 1, accounts: mobile, authData: '000000' })
    expect(wrong.resultCode).not.toBe('000000')

    const record = await login(mobile)
    expect(record).toMatchObject({ mobile, couponInfoResult: { limitSmall: expect.any(Number) } })
    const again = await ask('/client/login', {
      loginType: 1,
      accounts: mobile,
      authData: server.sentCodes[mobile],
    })
    expect(again.resultCode).not.toBe('000000')

    const later = await login(mobile)
    expect(later.userId).toBe(record.userId)
    expect(later.couponInfoResult).toBeUndefined()
  })

  it('of new users are the likes that bring a task its prize', async () => {
    const { db } = server
    const task = { id: 'T1', userId: 'U1002', prizeId: 'PZ1', taskType: '4', taskId: '', recruitNum: 1 }
    db.prizeTasks.push({ ...task, status: 1, endTime: daysFromNow(1) })
    await login('13712345671', 'T1')
    expect(db.popMessages).toEqual([])
    await login('13712345671', 'T1')
    await login('13712345672', 'T1')
    expect(db.prizeTasks[0]).toMatchObject({ recruitNum: 3, status: 2 })
    expect(db.popMessages).toMatchObject([{ userId: 'U1002', popType: '3', param: '{"amount":5}' }])
    expect(db.coupons.filter(({ userId }) => userId === 'U1002')).toMatchObject([
      { limitSmall: 5, status: 1 },
    ])
  })

  it('outlives the records, and no other token is taken', async () => {
    const { token, userId } = await login('13712345678')
    server.reset()
    expect((await ask('/client/userHome/query', undefined, token)).data).toMatchObject({
      userId,
      mobile: '13712345678',
    })
    const forged = token.replace(
      /^[^.]+/,
      Buffer.from(JSON.stringify({ userId: 'U1001' })).toString('base64url'),
    )
    expect(await ask('/client/userHome/query', undefined, forged)).toMatchObject({
      resultCode: '001001',
      resultDes: '未登录',
    })
  })

  it('asks for a phone at the first sign-in with Apple, and binds it', async () => {
    const apple = { loginType: 4, identifyToken: 'apple-identity' }
    expect((await ask('/client/login', apple)).data).toEqual({})
    const mobile = server.db.users[3]!.mobile
    await ask('/client/shortMessage/sendShortMessage', { type: 1, mobile })
    await ask('/client/login', { ...apple, accounts: mobile, authData: server.sentCodes[mobile] })
    expect((await ask('/client/login', apple)).data.userId).toBe(server.db.users[3]!.userId)
  })
})

it('keeps a reader away from what belongs to another', async () => {
  const [{ token: owner }, { token: other }] = [await login('13800000001'), await login('13800000002')]
  const addressId = (await ask('/client/address/query?pageNum=1', undefined, owner)).data.list[0]!.id
  const remove = (token: string) => ask('/client/address/delete', new URLSearchParams({ addressId }), token)
  expect((await remove(other)).resultCode).not.toBe('000000')
  expect((await remove(owner)).resultCode).toBe('000000')
  expect((await ask('/client/address/query?pageNum=1', undefined, owner)).data.total).toBe(1)
})

it('keeps uploads with their type and gives them out in parts', async () => {
  const form = new FormData()
  form.append('file', new Blob([new Uint8Array([1, 2, 3, 4, 5, 6])], { type: 'image/png' }), 'photo.png')
  const { data } = await ask('/sso/image/upload', form)
  const answer = await fetch(`${address}/sso/image/download?imageId=${data.imageId}`, {
    headers: { range: 'bytes=2-3' },
  })
  expect(answer.status).toBe(206)
  expect(answer.headers.get('content-type')).toBe('image/png')
  expect(answer.headers.get('content-range')).toBe('bytes 2-3/6')
  expect([...new Uint8Array(await answer.arrayBuffer())]).toEqual([3, 4])
})

describe('payment', () => {
  async function order(balance: number) {
    const { token, userId } = await login('13800000001')
    Object.assign(financeOf(server.db, userId), { remaining: balance, donation: 0.5 })
    const note = server.db.bookNotes.find(
      ({ paymentType, userId: writer }) => paymentType === 2 && writer !== userId,
    )!
    const { orderId } = (await ask('/client/orderNote/add', { id: note.id }, token)).data
    const pay = (payMethod: number) => ask('/client/orderNote/payOrder', { orderId, payMethod }, token)
    const bought = async () =>
      (await ask(`/client/orderNote/query?noteId=${note.id}`, undefined, token)).data.total
    const result = async (tradeNo: string) =>
      (await ask(`/client/wechatPay/queryPayResult?tradeNo=${tradeNo}`, undefined, token)).data?.payStatus
    return { pay, bought, result, finance: financeOf(server.db, userId) }
  }

  it('takes the balance before gifts, and nothing when both are too small', async () => {
    const poor = await order(1.4)
    expect((await poor.pay(2)).resultCode).not.toBe('000000')
    expect(poor.finance).toMatchObject({ remaining: 1.4, donation: 0.5 })
    expect(await poor.bought()).toBe(0)

    const able = await order(1.6)
    expect((await able.pay(2)).resultCode).toBe('000000')
    expect(able.finance).toMatchObject({ remaining: 0, donation: 0.1 })
    expect(await able.bought()).toBe(1)
  })

  it('puts a second payment for one order into the balance', async () => {
    const { pay, finance } = await order(0)
    const trades = [(await pay(1)).data, (await pay(1)).data]
    for (const { tradeNo } of trades) await ask('/desk/payment', { tradeNo, paid: true })
    expect(finance.remaining).toBe(2)
  })

  it('waits for WeChat and believes its first word', async () => {
    const { pay, bought, result } = await order(0)
    const refused = (await pay(1)).data
    expect(await result(refused.tradeNo)).toBe('INITIAL')
    await ask('/desk/payment', { tradeNo: refused.tradeNo, paid: false })
    await ask('/desk/payment', { tradeNo: refused.tradeNo, paid: true })
    expect(await result(refused.tradeNo)).toBe('FAIL')
    expect(await bought()).toBe(0)

    const { tradeNo, prepay_id: prepayid } = (await pay(1)).data
    await ask('/desk/payment', { prepayid, paid: true })
    expect(await result(tradeNo)).toBe('SUCCESS')
    expect(await bought()).toBe(1)
  })
})

it('tells what it does not know', async () => {
  expect((await ask('/client/nothing/here')).status).toBe(404)
  expect(server.unknownPaths).toEqual(['GET /client/nothing/here'])
})

it('pages a list to its end', () => {
  const page = (fields: Record<string, string>) => paged(['a', 'b', 'c', 'd', 'e'], fields)
  expect(page({ pageNum: '1', pageSize: '2' })).toMatchObject({
    list: ['a', 'b'],
    total: 5,
    nextPage: 2,
    hasNextPage: true,
  })
  expect(page({ pageNum: '3', pageSize: '2' })).toMatchObject({
    list: ['e'],
    nextPage: 0,
    hasNextPage: false,
  })
  expect(page({ pageFlag: 'false' })).toHaveLength(5)
})

it('makes records that hang together', () => {
  const { titles, copies, lattices, orderLoans, loanOrderItems } = server.db
  const codes = new Set(lattices.map(({ latticeCode }) => latticeCode))
  expect(
    titles.filter(
      ({ isbnCode }) => withCheckDigit(isbnCode.slice(0, -1)) !== isbnCode || isbnCode.length !== 13,
    ),
  ).toEqual([])
  expect(
    copies.filter(
      ({ latticeId, warehouseId }) => !codes.has(latticeId) || !latticeId.startsWith(`${warehouseId}-`),
    ),
  ).toEqual([])
  expect(
    orderLoans.filter(
      ({ id, amount }) => loanOrderItems.filter(({ loanOrderId }) => loanOrderId === id).length !== amount,
    ),
  ).toEqual([])
})
