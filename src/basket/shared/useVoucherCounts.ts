import { ref } from 'vue'
import { latest } from '@/foundation/async/latest'
import { getData, postJson, success, type Rows } from '@/foundation/request'
import { positive } from '@/payment/feeCalculateDetail'

type CouponCounts = Record<'readCouponCount' | 'transportCouponCount' | 'newBookCouponCount', number>

/** How many coupons and reading cards a checkout can use. `quancount` is missing until the server has told. */
export function useVoucherCounts(order: 'borrow' | 'secondOrder' | 'newOrder') {
  const newest = latest()
  const quancount = ref<CouponCounts>()
  const cardtotal = ref(0)

  async function countVouchers(fee: object) {
    const cards = { pageNum: 1, pageSize: 1, pageFlag: true, queryType: 1 }
    const answers = await newest(
      Promise.all([
        postJson<CouponCounts>(countPaths[order], fee),
        getData<Rows<object>>('/client/card/query', cards),
      ]),
    )
    const [coupons, found] = answers ?? []
    if (success(coupons))
      quancount.value = {
        readCouponCount: positive(coupons.data?.readCouponCount),
        transportCouponCount: positive(coupons.data?.transportCouponCount),
        newBookCouponCount: positive(coupons.data?.newBookCouponCount),
      }
    if (success(found)) cardtotal.value = positive(found.data?.total)
  }

  return { quancount, cardtotal, countVouchers }
}

const countPaths = {
  borrow: '/client/coupon/borrowListAvailableCouponCount',
  secondOrder: '/client/coupon/secondOrderListAvailableCouponCount',
  newOrder: '/client/coupon/newOrderListAvailableCouponCount',
}
