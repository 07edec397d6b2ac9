import { labelPrinting, type BookWarehouse, type Pavilion } from '@/foundation/records/bookWarehouse'
import { getData, postJson, success } from '@/foundation/request'

/** The fields to change. Codes go out as text or as numbers, as each page has to send them. */
export type WarehouseChange = { [Name in keyof BookWarehouse]?: string | number | null }

export const askWarehouse = (warehouseCode: string) =>
  getData<Pavilion>('/client/applet/bookWarehouse/detail', { warehouseCode })

/** The keeper's view of a pavilion; undefined after a failure, and for a reply without a record. */
export async function warehouseDetail(warehouseCode: string): Promise<Pavilion | undefined> {
  const reply = await askWarehouse(warehouseCode)
  return (success(reply) && reply.data) || undefined
}

/** Changes the given fields only. False after a failure, which has been toasted. */
export const updateWarehouse = async (warehouseCode: string, change: WarehouseChange) =>
  success(await postJson('/client/applet/bookWarehouse/update', { ...change, warehouseCode }))

/** Also when the record says nothing. */
export const printsWhileEntering = (pavilion?: { sharePrintlnType?: string | number | null } | null) =>
  Number(pavilion?.sharePrintlnType || labelPrinting.whileEntering) === labelPrinting.whileEntering
