import { post } from './framework/routes'

/** Whether the monthly reading coupon is announced to the user; none is given out yet. */
post('/client/readingBenefit/welcome', () => ({ show: false }))
