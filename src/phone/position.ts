import { toGcj02 } from './gcj02'
import { isNative } from './platform'

export interface Position {
  latitude: number
  longitude: number
  altitude: number
}

export interface PositionFailure {
  /** 22: the app may not use the position. */
  code: number
  message: string
}

export const NO_PERMISSION = 22

/** Where the phone is, in the datum of Chinese maps (GCJ-02). */
export async function currentPosition(timeout = 10_000): Promise<Position | PositionFailure> {
  const options = { enableHighAccuracy: true, timeout, maximumAge: 30_000 }
  try {
    const { latitude, longitude, altitude } = (await (isNative ? phonePosition : browserPosition)(options))
      .coords
    return { ...toGcj02(latitude, longitude), altitude: altitude ?? 0 }
  } catch (error) {
    return failure(error as { code?: number | string; message?: string })
  }
}

export const isPosition = (answer: Position | PositionFailure): answer is Position => 'latitude' in answer

async function phonePosition(options: PositionOptions) {
  const { Geolocation } = await import('@capacitor/geolocation')
  return Geolocation.getCurrentPosition(options)
}

const browserPosition = (options: PositionOptions) =>
  new Promise<GeolocationPosition>((resolve, reject) => {
    if (!navigator.geolocation) reject(new Error('no position service'))
    else navigator.geolocation.getCurrentPosition(resolve, reject, options)
  })

/** The browser says 1 for a refusal, the phone's position service OS-PLUG-GLOC-0003. */
function failure({ code, message = '' }: { code?: number | string; message?: string }): PositionFailure {
  const refused = code === 1 || code === 'OS-PLUG-GLOC-0003'
  return { code: refused ? NO_PERMISSION : Number(code) || -1, message }
}
