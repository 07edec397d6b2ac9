import type { Ref } from 'vue'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import type { MapPlace } from './useMapPlace'

/** What the list is asked with. */
export interface MapSearch {
  place: MapPlace
  /** The search text. */
  warehouse: Readonly<Ref<string>>
  warehouseTypeArr: Readonly<Ref<string>>
}

/** The pavilions on the map: those of a district, or those of an organisation's page. */
export interface MapList {
  /** Empty until it is known. */
  cityTitle: Readonly<Ref<string>>
  bookstoreList: Readonly<Ref<Pavilion[]>>
  hasMore: Readonly<Ref<boolean>>
  mapLoading: Readonly<Ref<boolean>>
  /** Why the last load failed. */
  mapError: Readonly<Ref<string>>
  /** Begins anew, each time the page is shown. */
  start(): unknown
  getMapList(): unknown
  showMore(): unknown
  retry(): unknown
}
