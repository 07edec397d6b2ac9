import type { CheckoutListing } from '@/study/shared/checkoutListing'
import type { KeptQuantity } from './haowuQuantities'
import type { ChosenCoupon } from './pickers/coupon'
import type { StudyCartProduct } from './studyCart'

declare module '@/phone/storage' {
  interface Stored {
    /** The chosen reading coupon and freight coupon, and the ids of the chosen cards joined by commas. */
    selectquan: ChosenCoupon
    select2quan: ChosenCoupon
    selectka: string
    bookBasketHaowuQty: KeptQuantity[]
    personalStudyCheckoutProduct: StudyCartProduct | CheckoutListing
    personalStudyCheckoutProducts: StudyCartProduct[]
  }
}
