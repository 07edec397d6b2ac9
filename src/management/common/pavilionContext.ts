import { isMembersOnly, type Pavilion } from '@/foundation/records/bookWarehouse'
import { getStorage, setStorage, type Stored } from '@/phone/storage'

const keys = [
  'latticeName',
  'ownerId',
  'ownerType',
  'warehouseType',
  'warehouseName',
  'codeWarehouse',
] as const

/** The pavilion that the management side works on. The home writes it to storage, the other pages read it there. */
export type PavilionContext = Pick<Stored, (typeof keys)[number]>

/** Printed on the labels of a pavilion that has no text of its own. */
export const defaultLabelText = 'Pagora'

export const contextOf = (pavilion: Pavilion): PavilionContext => ({
  latticeName: pavilion.latticeName || defaultLabelText,
  ownerId: pavilion.ownerId ?? '',
  ownerType: pavilion.ownerType ?? '',
  warehouseType: pavilion.warehouseType ?? '',
  warehouseName: pavilion.warehouse ?? '',
  codeWarehouse: String(pavilion.warehouseCode ?? ''),
})

export function storeContext(context: Partial<PavilionContext>) {
  for (const key of keys) if (key in context) setStorage(key, context[key])
}

/** The stored context; a missing key gives an empty text. */
export const pavilionContext = () =>
  Object.fromEntries(keys.map((key) => [key, getStorage(key) ?? ''])) as PavilionContext

export const codeWarehouse = () => String(getStorage('codeWarehouse') ?? '')

/** The pavilion belongs to an organisation's members; its pages say "图书" where others say "共享". */
export const isInternal = () => isMembersOnly({ warehouseType: getStorage('warehouseType') })
