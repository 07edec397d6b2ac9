/** Display names for the server's codes: statuses, ledger entries, grades and reasons. */
export * from './ledgerNames'
export * from './orderStates'
export * from './reasonLists'
export * from './statusBadges'
