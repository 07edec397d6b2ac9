import { getData, postJson, success } from '@/foundation/request'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import type { AccessSettings } from '../shared/warehouseAccess/warehouseAccess'

/** An organisation's rules for those who join it and borrow from its members-only pavilions. */
export interface OrganizeSetting extends AccessSettings {
  organizeId?: string | null
  /** The imported spreadsheet of the phone numbers that may join. */
  verityFileName?: string | null
  /** How many books a member may have on loan at once. */
  maxBorrowBookNum?: number | string | null
  /** 1: members have a knowledge circle of their own. */
  orgKnowledgeCircleType?: number | string | null
}

/** Its members have a knowledge circle of their own. */
export const hasOwnCircle = (setting?: OrganizeSetting) => Number(setting?.orgKnowledgeCircleType) === 1

/** In the order of `applyJoinVerityType`, from 1. */
export const verificationNames = ['手动审核', '手机自动认证', '邮箱自动认证']

/** The first of the allowed e-mail domains, and that there are more. */
export function domainSummary({ emailFormatContext }: OrganizeSetting) {
  const [first = '', ...more] = (emailFormatContext ?? '').split(',')
  return more.length ? `${first}等` : first
}

/** Undefined when it could not be read. An organisation that has never set anything may have no record. */
export async function querySetting(id = getStorage('organizeId')): Promise<OrganizeSetting | undefined> {
  const reply = await getData<OrganizeSetting>('/client/userOrganizeSetting/detail', { id })
  return success(reply) ? { organizeId: id, ...reply.data } : undefined
}

/** The server takes the whole record, so it must be one that was loaded. */
export async function updateSetting(record: OrganizeSetting) {
  const saved = success(await postJson('/client/userOrganizeSetting/update', record))
  if (saved) showToast('操作成功')
  return saved
}
