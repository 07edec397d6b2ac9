import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Rows } from '@/foundation/request'

/** A reading chat group that the service runs. */
export type ManagerCommunity = Sparse<{
  id: string | number
  groupName: string
  name: string
  communityName: string
  qrCodeImage: string
}>

export const groupNameOf = (group: ManagerCommunity) =>
  String(group.groupName || group.name || group.communityName || '')

export const queryChatGroups = (pageNum: number, pageSize: number, keyword: string) =>
  getData<Rows<ManagerCommunity> | ManagerCommunity[]>('/client/ManagerCommunity/query', {
    pageNum,
    pageSize,
    status: 2,
    groupName: keyword || undefined,
  })
