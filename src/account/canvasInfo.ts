import { parseRecord } from '@/foundation/format/json'
import type { Amount } from '@/foundation/money'
import { getData, success } from '@/foundation/request'
import { moneyAccount } from '@/foundation/records/finance'

/** The user's figures that the invitation posters draw. They travel as JSON text in the query `canvasInfo`. */
export interface CanvasInfo {
  /** Carbon saved, in kg. */
  environmentProtectionPoint?: Amount
  shareNo?: Amount
  loanNo?: Amount
  /** How often the user's shared books were borrowed. */
  myBookShareTimes?: Amount
  /** Income from sharing, in yuan. */
  money?: Amount
}

/** The record in a page's query; empty when there is none that can be read. */
export const readCanvasInfo = (text?: string): CanvasInfo => parseRecord<CanvasInfo>(text) ?? {}

/** Whether the posters may draw these figures: a missing one would stand there as 0. */
export const hasTotals = ({ myBookShareTimes, money }: CanvasInfo) =>
  myBookShareTimes !== undefined && money !== undefined

/** Adds the two totals to the figures of the profile. A total that could not be read is left out. */
export async function collectCanvasInfo(profile: CanvasInfo = {}): Promise<CanvasInfo> {
  const [total, income] = await Promise.all([
    getData<CanvasInfo>('/client/bookShare/total'),
    moneyAccount().ask<Amount>('financeHistorySUM', { type: 'sr', status: 1 }),
  ])
  return {
    environmentProtectionPoint: profile.environmentProtectionPoint ?? 0,
    shareNo: profile.shareNo ?? 0,
    loanNo: profile.loanNo ?? 0,
    myBookShareTimes: success(total) ? (total.data?.myBookShareTimes ?? 0) : undefined,
    money: success(income) ? (income.data ?? 0) : undefined,
  }
}
