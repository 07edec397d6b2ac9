/** What a popup message tells of. */
export const popTypes = {
  pointsGrade: 1,
  messengerTitle: 2,
  /** The prizes of the free centre. */
  coupon: 3,
  subsidy: 4,
  newBook: 5,
  pointsWon: 6,
  beanReward: 7,
} as const
