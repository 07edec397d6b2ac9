/** A point in GCJ-02. */
export interface Place {
  latitude: number
  longitude: number
}

export function kilometres(from: Place, to: Place) {
  const radians = Math.PI / 180
  const across =
    (to.longitude - from.longitude) * radians * Math.cos(((from.latitude + to.latitude) / 2) * radians)
  return 6371 * Math.hypot(across, (to.latitude - from.latitude) * radians)
}

/** The position that a request carries, if any. */
export function placeOf({ latitude, longitude }: Record<string, string>): Place | undefined {
  if (!latitude || !longitude) return
  const place = { latitude: Number(latitude), longitude: Number(longitude) }
  return Number.isFinite(place.latitude) && Number.isFinite(place.longitude) ? place : undefined
}
