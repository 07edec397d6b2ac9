import { computed } from 'vue'
import { time, type DateText } from '@/foundation/format/dates'
import { moneyAccount } from '@/foundation/records/finance'
import { success, type Reply } from '@/foundation/request'
import { onLoad, usePage } from '@/runtime/pages'
import type { FinanceHistory } from '../balance/financeHistory'
import { useRecord } from '@/foundation/async/useRecord'

export const timeRow = (date: DateText) => ({ label: '交易时间', value: date && time(date) })

/** Loads the movement that the query names; `frame` is what `TransactionDetails` needs of it. */
export function useMovement<T extends { id?: string }>(ask: (id?: string) => Promise<Reply<T>>) {
  const { id, distinguish } = usePage().query
  const outgoing = distinguish === '1' || distinguish === 'true'
  const { record, failed, load } = useRecord(async () => {
    const reply = await ask(id)
    return success(reply) ? (reply.data ?? ({} as T)) : undefined
  })
  const entry = computed(() => (record.value?.id ? record.value : undefined))
  onLoad(load)

  const frame = computed(() => ({
    data: entry.value,
    money: outgoing ? '1' : '0',
    failed: failed.value,
    missing: !!record.value && !entry.value,
    onRetry: load,
  }))
  return { entry, frame }
}

/** An entry of the balance's ledger. The notices of a personal study always mean the user's own. */
export function useEntry() {
  const { type, source } = usePage().query
  const account = moneyAccount(source === 'personalStudy' ? '' : type)
  const { entry, frame } = useMovement((id) =>
    account.ask<FinanceHistory>('queryfinanceHistoryDetail', { id }),
  )
  return { account, entry, frame: computed(() => ({ ...frame.value, organization: account.organization })) }
}
