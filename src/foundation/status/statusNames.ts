/** All names that people read for codes of the server: states, ledger entries, grades and reasons. */
export * from './ledgerNames'
export * from './orderStates'
export * from './reasonLists'
export * from './statusBadges'
