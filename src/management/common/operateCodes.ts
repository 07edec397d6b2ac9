import { hasManagerPermission } from '@/foundation/login/managerMenu'

/** The rights that a manager menu can hold. */
export const operateCodes = {
  sendBooks: '990101',
  takeBooks: '990102',
  picking: '990103',
  returnCheck: '990104',
  shareOrders: '990105',
  shareShelving: '990106',
  books: '990107',
  shelves: '990108',
  ownBooks: '990109',
  loanItems: '990110',
  storeLoans: '990111',
  statistics: '990112',
  locks: '990113',
  doors: '990114',
  inventory: '990115',
  settings: '990116',
  discountCode: '990117',
  homeCode: '990118',
  help: '990119',
  activities: '990120',
  usedOrders: '990121',
  cameras: '990122',
  staff: '990123',
} as const

export type Operation = keyof typeof operateCodes

export const mayOperate = (operation: Operation) => hasManagerPermission(operateCodes[operation])
