/** The state of one copy in a loan, as keepers see it. `bought` by the reader. */
export const loanCopyStatus = { toTake: 1, givenBack: 2, onLoan: 5, notFound: 6, bought: 7 } as const
