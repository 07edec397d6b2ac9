import type { CityRegion } from '@/map/mapFilters'
import { records, type Db } from '../framework/records'
import { get, paged } from '../framework/routes'

declare module '../framework/records' {
  interface Db {
    cityRegions: (CityRegion & { warehouseCodes: string[] })[]
  }
}

records('cityRegions', () => [
  { id: 'CR1', countyId: '370102', name: '明府城片区', warehouseCodes: ['001', '002', '004'] },
  { id: 'CR2', countyId: '370102', name: '文东街道', warehouseCodes: ['003', '013'] },
  { id: 'CR3', countyId: '370102', name: '奥体片区', warehouseCodes: ['007', '008'] },
  { id: 'CR4', countyId: '370102', name: '千佛山街道', warehouseCodes: [] },
  { id: 'CR5', countyId: '370112', name: '洪家楼街道', warehouseCodes: ['006'] },
  { id: 'CR6', countyId: '370112', name: '山大路街道', warehouseCodes: ['011'] },
])

/** No district means the whole county. */
export const inCityRegion = (db: Db, warehouseCode: string, cityRegionId?: string) =>
  !cityRegionId ||
  db.cityRegions.some(
    ({ id, warehouseCodes }) => id === cityRegionId && warehouseCodes.includes(warehouseCode),
  )

get('/client/cityRegion/query', ({ db, fields }) =>
  paged(
    db.cityRegions
      .filter(({ countyId }) => countyId === fields.countyId)
      .map(({ id, name, countyId }) => ({ id, name, countyId })),
    fields,
  ),
)
