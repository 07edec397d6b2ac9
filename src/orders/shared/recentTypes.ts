/** The kinds of the recent orders; the used books are bought from a pavilion or in a personal study. */
export const recentTypes = { share: 1, loan: 2, newBook: 3, usedBook: 4, groupBuy: 5, mall: 6 } as const
