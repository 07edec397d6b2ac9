/** A region in which the service works; the chosen one is sent with most requests. */
export interface City {
  id: string | number
  name: string
  /** 1 province, 2 city, 3 district. */
  cityLevel?: number
  province?: string
  city?: string
  provinceCode?: string
  latitude?: number | string
  longitude?: number | string
}

/** A place on the map in GCJ-02. */
export interface Position {
  latitude: number | string
  longitude: number | string
}
