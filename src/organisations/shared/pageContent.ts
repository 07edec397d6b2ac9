import type { Code } from '@/foundation/status/orderStates'

/** Of the banners and articles on an organisation's page; readers see those that are enabled. */
export const contentStatus = { unused: 1, enabled: 2, disabled: 3 } as const

export const isEnabled = (item?: { status?: Code }) => Number(item?.status) === contentStatus.enabled

/** Where a banner leads: to a page of the app or a web address. */
export const jumpTypes = { page: '1', link: '2' } as const
