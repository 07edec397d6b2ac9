import { askPermission } from '@/foundation/device/withPermission'
import { mayLocate, opensetting } from '@/foundation/place/location'
import { appShare, shareTypes } from '@/foundation/share/appShare'
import { defaultShareContent, prepareTimelineImage } from '@/foundation/share/share'
import { choosePlace, type Place } from '@/phone/map'
import { choosePictures, type LocalFile } from '@/phone/pictures'
import type { Source } from '@/phone/pictureSource'
import { currentPosition, isPosition, NO_PERMISSION } from '@/phone/position'
import { scanCode as scan, type CodeKind } from '@/phone/scanner'
import { showActionSheet } from '@/runtime/overlays'
import { pageShareContent, type ShareContent } from '@/runtime/pages'

/**
 * Why the phone gave nothing: the permission was refused (for good: the settings have been offered), the user went back,
 * or the service didn't work.
 */
type Failure = 'denied' | 'settingsOffered' | 'cancelled' | 'failed'

type Outcome<T> = { value: T; failure?: undefined } | { value?: undefined; failure: Failure }

const settings = { title: '需要使用系统权限', content: '请在系统设置中允许相应权限后重试' }

async function permitted<T>(kind: Source | 'location', act: () => Promise<Outcome<T>>): Promise<Outcome<T>> {
  const answer = await askPermission(kind, settings)
  return answer === 'granted' ? act() : { failure: answer === 'refused' ? 'denied' : answer }
}

const orCancelled = <T>(value?: T): Outcome<T> => (value ? { value } : { failure: 'cancelled' })

/** Without `from` the user is asked for the source. */
async function chooseImage({ count = 1, from }: { count?: number; from?: Source } = {}) {
  const source = from ?? (['album', 'camera'] as const)[await showActionSheet(['从相册选择', '拍照'])]
  if (!source) return orCancelled<LocalFile[]>()
  return permitted(source, async () => {
    const files = await choosePictures({ count, from: source })
    return orCancelled(files.length ? files.slice(0, count) : undefined)
  })
}

/** The position in GCJ-02; it is not stored. */
const getLocation = (timeout?: number) =>
  permitted<{ latitude: number; longitude: number }>('location', async () => {
    const answer = await currentPosition(timeout)
    if (isPosition(answer)) return { value: { latitude: answer.latitude, longitude: answer.longitude } }
    return { failure: answer.code === NO_PERMISSION ? 'denied' : 'failed' }
  })

const chooseLocation = (near?: Pick<Place, 'latitude' | 'longitude'>) =>
  permitted('location', async () => orCancelled(await choosePlace(near)))

const scanCode = (kinds?: CodeKind[]) =>
  permitted<string>('camera', async () => {
    let failure: Failure = 'cancelled'
    const value = await scan({ kinds, onFail: () => (failure = 'failed') })
    return value ? { value } : { failure }
  })

/** Sends a card to a chat; true when it was sent. */
async function share({ title, imageUrl, path }: ShareContent) {
  if (!path) return false
  return appShare(shareTypes.card, path.replace(/^\//, ''), await prepareTimelineImage(imageUrl), title)
}

/** Shares what the top page gives in `onShareAppMessage`. */
const shareCurrentPage = async () =>
  share((await pageShareContent('shareChat', { from: 'button' })) ?? defaultShareContent())

/** The study pages' way to the phone: each ability explains and asks for its permission first. */
export const studyPlatform = {
  chooseImage,
  getLocation,
  chooseLocation,
  scanCode,
  /** Whether locating is allowed; never asks. */
  getLocationSetting: () => mayLocate().catch(() => false),
  /** Opens the app's permission settings, and tells the same once the user is back. */
  openLocationSetting: () => opensetting().catch(() => false),
  share,
  shareCurrentPage,
}
