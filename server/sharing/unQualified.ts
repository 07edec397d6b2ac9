import { dealStates, dealTypes, itemSources } from '@/sharing/orders/handlingCodes'
import type { Db } from '../framework/records'
import { get, paged } from '../framework/routes'

const isDecided = ({ dealStatus }: { dealStatus: number }) => dealStatus !== dealStates.waiting

export const donatedBy = (db: Db, userId: string) =>
  db.unQualified.filter(
    (row) => row.ownerId === userId && row.dealType === dealTypes.donate && isDecided(row),
  )

const filters = ['shareId', 'itemSource', 'dealStatus', 'dealType', 'onShelfWarehouseId'] as const

/** A bare array, unless `pageFlag` asks for a page. */
get('/client/unQualifiedController/query', ({ db, user, fields }) => {
  const rows = db.unQualified.filter(
    (row) =>
      row.ownerId === (fields.ownerId || user.userId) &&
      (fields.queryType !== 'history' || isDecided(row)) &&
      (!fields.onShelfWarehouseId || row.itemSource === itemSources.offShelf) &&
      filters.every((name) => !fields[name] || String(row[name]) === fields[name]),
  )
  return fields.pageFlag === 'true' ? paged(rows, fields) : rows
})
