import { parseRecord } from '@/foundation/format/json'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Rows } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'

export * from './inventoryStatus'

/** One stock-taking run of a pavilion. */
export interface InventoryReport {
  id: string
  warehouseCode: string
  /** See `runStatus`. */
  status: Code
  createTime: string
  createName: string
  /** Copies counted, put back in place, and not counted. */
  inventoryBookNum: number
  checkBookNum: number
  noCheckBookNum: number
  /** The copy counted last. */
  lastInventoryItemId: string
  lastInventoryCategoryName: string
  lastInventoryCategoryAuthor: string
  lastInventoryCategoryImage: string
}

/** A copy that a run did not find. */
export interface ReportItem {
  id: string
  bookItemId: string
  categoryName: string
  author: string
  bookLatticeId: string
  smallImgId: string
}

export type Run = Sparse<InventoryReport>

export const queryRuns = (warehouseCode?: string) =>
  getData<Rows<Run>>('/client/applet/InventoryReport/query', { pageSize: 10, pageNum: 1, warehouseCode })

export const queryReportItems = (reportId: string, pageNum: number, pageSize: number) =>
  getData<Rows<Sparse<ReportItem>>>('/client/applet/InventoryReport/InventoryReportItems', {
    pageNum,
    pageSize,
    reportId,
  })

/** The record that the page before has put into the query; an empty one when it can't be read. */
export const readBookParams = <T extends object>(text?: string): Sparse<T> => parseRecord<T>(text) ?? {}
