import type { Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { openPage } from '@/runtime/pages'
import { directRequest } from '../directRequest'

/** The public page that an organisation puts together from banners, articles and pavilions. */
export interface OrganizePage {
  id: string
  organizeName: string
  displayName?: string
  title?: string
  /** Ids of pictures, joined by commas. */
  imageId?: string
  /** Where the page's map begins. */
  centerLongitude?: number | string | null
  centerLatitude?: number | string | null
}

/** Any record with coordinates, which may be numbers or texts. */
type PositionLike = { longitude?: unknown; latitude?: unknown } | null | undefined | ''

export interface Coordinates {
  longitude: number
  latitude: number
}

/** The place in numbers; nothing when it isn't one. */
export function coordinates(position: PositionLike): Coordinates | undefined {
  const [longitude, latitude] = position ? [position.longitude, position.latitude] : []
  if ([longitude, latitude].some((value) => value === undefined || value === null || value === '')) return
  const place = { longitude: Number(longitude), latitude: Number(latitude) }
  // NaN fails both comparisons.
  if (Math.abs(place.longitude) <= 180 && Math.abs(place.latitude) <= 90) return place
}

interface WarehouseFields extends Partial<Coordinates> {
  id: string
  pageNum: number
  pageSize: number
  /** A part of the name. */
  keyword?: string
  /** Kinds of pavilions, joined by commas. */
  warehouseTypeArr?: string
  /** Only this one, if it is linked; only those that accept shares. */
  warehouseCode?: string
  shareVerifyType?: '1'
}

const request = <T>(path: string, fields: object) =>
  directRequest<T>(`/client/organizePage/${path}`, fields, { failure: '加载失败，请重试' })

/** All reject with an error whose message can be shown. */
export const api = {
  /** The pages near a place, the nearest first. */
  async nearby(position: PositionLike): Promise<OrganizePage[]> {
    const place = coordinates(position)
    if (!place) return []
    return rowsIn(await request<Rows<OrganizePage> | OrganizePage[]>('query', { ...place, pageFlag: false }))
  },

  /** Nothing when the page doesn't exist or is disabled. */
  detail: (id: string) => request<OrganizePage>('detail', { id }),

  /** The pavilions of a page. */
  warehouses: <T>(fields: WarehouseFields) => request<Rows<T>>('warehouses', fields),

  /** The whole record of a linked pavilion. */
  warehouse: <T>(warehouseCode: string) =>
    directRequest<T>('/client/bookWarehouse/detail', { warehouseCode }),
}

export const openHome = (id: string, from?: string) =>
  openPage('/pageshome/pages/organize/home', { id, from })
