import type { ShownListing } from '../market/detail/shownListing'

/** What "buy now" on a listing's page hands to the checkout. */
export type CheckoutListing = ShownListing & { condition: string }
