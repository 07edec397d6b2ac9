import { beforeEach, describe, expect, it } from 'vitest'
import { calculateRent } from '@/foundation/money'
import '../features'
import { makeDb, type Db } from '../framework/records'
import { daysFromNow } from '../framework/time'
import { loanFee, orderFee, overdueFee, renewFee, vipFixedPrice, type LoanWish } from './orderLoanFees'
import { ownLoans } from './orderLoan'
import { titleNamed } from '../records/titles'
import { financeOf, type User } from '../records/users'

let db: Db
let reader: User
beforeEach(() => {
  db = makeDb()
  reader = db.users[0]!
  reader.vipStatus = 1
})

const wish = (
  given: Partial<LoanWish> = {},
  names = ['红楼梦', '呐喊'],
  wareHouseCode = '001',
): LoanWish => ({
  orderLoanItems: [
    { wareHouseCode, bookItems: names.map((name) => ({ categoryId: titleNamed(db, name).id })) },
  ],
  time: 30,
  ...given,
})
const rentShown = (name: string, days: number) => {
  const { rent, discount, defaultDiscount } = titleNamed(db, name)
  const factor = db.parameters.brOrderMonthDayRentDiscount
  return Number(calculateRent(rent, discount || defaultDiscount, factor, days))
}
const round = (yuan: number) => Math.round(yuan * 100) / 100

describe('a new loan', () => {
  it('costs what the book pages say, and more days never cost less', () => {
    for (const days of [1, 30]) {
      const expected = round(rentShown('红楼梦', days) + rentShown('呐喊', days))
      expect(loanFee(db, reader, wish({ time: days })).realRent).toBe(expected)
    }
    const prices = [1, 3, 5, 7, 14, 30].map((time) => loanFee(db, reader, wish({ time })).realRent)
    expect(prices).toEqual(prices.toSorted((a, b) => a - b))
  })

  it('adds the deposit that the account does not hold yet', () => {
    const deposit = round(titleNamed(db, '红楼梦').fixedPrice + titleNamed(db, '呐喊').fixedPrice)
    Object.assign(financeOf(db, reader.userId), { deposit: 30, depositFrozen: 10 })
    const fee = loanFee(db, reader, wish())
    expect(fee).toMatchObject({ deposit, depositRemain: 20, freeDeposiType: 0 })
    expect(fee.totalPay).toBe(round(fee.realRent + deposit - 20))

    db.creditLimits[reader.userId] = 500
    expect(loanFee(db, reader, wish())).toMatchObject({ depositPay: 0, freeDeposiType: 4, deposit })
  })

  it('takes coupon, cards and beans off the rent, but never beans beside the others', () => {
    const plain = loanFee(db, reader, wish({ shareBeanFlag: true }))
    expect(plain).toMatchObject({ shareBeanFlag: true, totalPay: plain.depositPay })

    const { couponId } = db.coupons.find(({ limitSmall }) => limitSmall === 2)!
    const cardIds = db.cards.find(({ remaining }) => remaining === 1.5)!.id
    const reduced = loanFee(db, reader, wish({ shareBeanFlag: 'true', couponId, cardIds }))
    expect(reduced).toMatchObject({ couponDeduction: 2, cardTotalMoney: 1.5, shareBeanFlag: false })
    expect(reduced.calculatorLoanActualFee).toBe(round(plain.realRent - 3.5))

    const dear = db.coupons.find(({ orderLimitMoney }) => orderLimitMoney === 20)!
    expect(() => loanFee(db, reader, wish({ couponId: dear.couponId }))).toThrow()
  })

  it('is free for a member up to a sum of list prices, and in the pavilion of an own organisation', () => {
    Object.assign(reader, { vipStatus: 2, vipEndTime: daysFromNow(3) })
    db.orderLoans = []
    expect(loanFee(db, reader, wish())).toMatchObject({
      realRent: 0,
      vipType: 2,
      depositPay: 0,
      freeDeposiType: 3,
    })

    const many = ['红楼梦', '三国演义', '水浒传', '西游记', '儒林外史']
    const excess = vipFixedPrice(
      db,
      reader,
      many.map((name) => titleNamed(db, name)),
    ).exceedingLimit
    expect(excess).toBeGreaterThan(0)
    expect(loanFee(db, reader, wish({}, many)).realRent).toBeGreaterThan(0)
    reader.vipEndTime = daysFromNow(-1)
    expect(loanFee(db, reader, wish()).vipType).toBe(1)

    expect(loanFee(db, reader, wish({}, ['呐喊'], '011'))).toMatchObject({ totalPay: 0, vipType: 3 })
    expect(() => loanFee(db, reader, wish({}, ['呐喊'], '008'))).toThrow('请先加入该书阁')
  })
})

describe('an order', () => {
  const inState = (status: number, user = reader) =>
    db.orderLoans.find((order) => order.userId === user.userId && order.status === status)!

  it('belongs to its reader, and several of one checkout are priced together', () => {
    const order = inState(1)
    order.orderGroupId = 'G1'
    db.orderLoans.push({ ...order, id: 'second', depositFee: 20, freeDepositType: 0 })
    const fee = orderFee(db, reader, ownLoans(db, reader, 'G1'), false)
    expect(fee).toMatchObject({ realRent: round(order.loanActualFee * 2), depositPay: 20 })
    expect(() => ownLoans(db, db.users[1]!, order.id)).toThrow('订单不存在')
    expect(() => ownLoans(db, reader, '')).toThrow('订单不存在')
  })

  it('is renewed by the day, once for nothing, and as far as the beans go', () => {
    const order = inState(4)
    const price = (days: number, more = {}) => renewFee(db, reader, order, { days, ...more })
    expect(price(10).realRent).toBe(0)
    financeOf(db, reader.userId).shareBean = 50
    const week = price(7, { shareBeanFlag: 'true' })
    expect(week).toMatchObject({ shareBeanCount: 50, totalPay: round(week.realRent - 0.5) })
    order.renewalsTime = 10
    expect(price(10).realRent).toBeGreaterThan(0)
    expect(() => price(30)).toThrow()
    expect(price(40, { checkMaxDay: 'false' }).realRent).toBeGreaterThan(0)
  })

  it('owes the rent of each day begun after its end', () => {
    const order = inState(4)
    expect(overdueFee(db, reader, order, false)).toMatchObject({ needPay: 'N', overdueDay: 0, overdueFee: 0 })
    order.deadline = daysFromNow(-2.5)
    const late = overdueFee(db, reader, order, true)
    expect(late).toMatchObject({ needPay: 'Y', overdueDay: 3, totalPay: 0 })
    expect(late.overdueShareCountFee).toBe(Math.round(late.overdueFee * 100))
    order.vipType = 3
    expect(overdueFee(db, reader, order, false).needPay).toBe('N')
  })
})
