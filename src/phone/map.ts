import { loadPanel } from '@/runtime/overlays'
import { isNative, platform } from './platform'

export interface Place {
  name: string
  address: string
  /** In the datum of Chinese maps (GCJ-02), as everywhere in the app. */
  latitude: number
  longitude: number
}

/** Both open the map app where there is one, and show the place in the browser where there is none. */
function mapAddress({ latitude, longitude, name, address }: Place) {
  if (platform === 'ios') {
    return `https://maps.apple.com/?${new URLSearchParams({ ll: `${latitude},${longitude}`, q: name || address })}`
  }
  const place = {
    position: `${longitude},${latitude}`,
    name: name || address,
    coordinate: 'gaode',
    callnative: '1',
  }
  return `https://uri.amap.com/marker?${new URLSearchParams(place)}`
}

/** Shows a place in the phone's map, where the way there is found. */
export async function openMap(place: Place): Promise<boolean> {
  if (isNative) {
    // An address outside the app is handed to the system.
    location.href = mapAddress(place)
    return true
  }
  const tab = open(mapAddress(place))
  if (tab) tab.opener = null
  return !!tab
}

/** Lets the user choose a place; undefined when none was chosen. */
export const choosePlace = (near?: Pick<Place, 'latitude' | 'longitude'>) =>
  loadPanel<Place>(import('./placePanel.vue'), { near })
