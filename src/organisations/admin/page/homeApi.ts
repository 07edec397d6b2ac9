import type { Sparse } from '@/foundation/records/sparse'
import type { Rows } from '@/foundation/request'
import type { OrganizePage } from '../../shared/organizePageClient'
import { request } from '../organizeAdminClient'

/** An organisation's page as its administrators see it; its `id` is the organisation's. */
export type ManagedPage = Sparse<
  OrganizePage & {
    /** The codes of the pavilions that it shows, joined by commas. */
    warehouseIds: string
    warehouseNum: number
  }
>

export const homeApi = {
  query: (filter: object) => request<Rows<ManagedPage>>('/applet/organizePage/query', filter),
  detail: async (id: string) => (await request<ManagedPage>('/applet/organizePage/detail', { id })) ?? {},
  update: (page: ManagedPage) => request('/applet/organizePage/update', page, 'POST'),
  updateWarehouse: (id: string, warehouseIds: string) =>
    request('/applet/organizePage/updateWarehouse', { id, warehouseIds }, 'POST'),
}
