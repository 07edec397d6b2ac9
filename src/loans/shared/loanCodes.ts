import { collectTypes } from '@/foundation/records/collectTypes'
import type { Code } from '@/foundation/status/orderStates'

/** Taken at the pavilion, and a loan is brought back there too; else the books travel by courier. */
export const takenThere = ({ collectType }: { collectType?: Code }) =>
  Number(collectType) === collectTypes.self
export const comesByCourier = ({ collectType }: { collectType?: Code }) =>
  Number(collectType) === collectTypes.courier

/** What `orderType` says of a loan: on the way to the reader or with them, or its return is on record. */
export const loanDirections = { outbound: 1, returning: 2 } as const

export const isOutbound = ({ orderType }: { orderType?: Code }) =>
  Number(orderType) === loanDirections.outbound
export const isReturning = ({ orderType }: { orderType?: Code }) =>
  Number(orderType) === loanDirections.returning

/** What `transDistributionType` says: the reader is told when the books can be taken, or they are ready. */
export const pickUp = { onNotice: 1, ready: 2 } as const

export const waitsForNotice = ({ transDistributionType }: { transDistributionType?: Code }) =>
  Number(transDistributionType) === pickUp.onNotice

/** What `warehouseItemType` says: the books were chosen in the app, or scanned inside the pavilion. */
export const orderedBy = { choice: 1, scan: 3 } as const

export const isByScan = ({ warehouseItemType }: { warehouseItemType?: Code }) =>
  Number(warehouseItemType) === orderedBy.scan

/** What `orderVerifyType` says: whether the keeper has to scan the reader's code, or has done so. */
export const verifyTypes = { none: 1, awaitsScan: 2, scanned: 3 } as const

export const awaitsScan = ({ orderVerifyType }: { orderVerifyType?: Code }) =>
  Number(orderVerifyType) === verifyTypes.awaitsScan
export const isScanned = ({ orderVerifyType }: { orderVerifyType?: Code }) =>
  Number(orderVerifyType) === verifyTypes.scanned

/** Its books that fail the check are listed with reason and compensation; else every book counts as passed. */
export const tellsCheckResults = ({ depositReturnType }: { depositReturnType?: Code }) =>
  Number(depositReturnType) === 1

/** Why no deposit has to be paid. */
export const depositWaivers = { none: 0, sharedBooks: 1, internal: 2, member: 3, credit: 4 } as const

/** Nothing waives its deposit. */
export const asksDeposit = ({ freeDepositType }: { freeDepositType?: Code }) =>
  Number(freeDepositType ?? NaN) === depositWaivers.none
