export const cityLevels = { province: 1, city: 2, district: 3 } as const

/** A region in which the service works; the chosen one is sent with most requests. */
export interface City {
  id: string | number
  name: string
  /** See `cityLevels`. */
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
