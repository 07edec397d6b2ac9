import { computed, ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { getData, isLost, post, success } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { onLoad, usePage } from '@/runtime/pages'
import { labelCameOut } from '../common/labelsDue'
import type { LabelItem } from './labelBatch'
import { bookLabel, shelfLabel } from './labelDrawing'
import { useLabellingRule } from './useLabellingRule'
import { useLabelSettings } from './useLabelSettings'
import { usePrinter } from './usePrinter'

const awaitingLabels = 7

/** The print page: the rows that were handed over, their job, and the report that a share has its labels. */
export function usePrintList() {
  const { printType, shareId = '' } = usePage().query
  const forBooks = printType !== 'bookShelf'
  const rows = ref(rowsIn(getStorage('printList')).map((row, key) => ({ ...row, key, printCount: 1 })))
  const session = usePrinter()
  const settings = useLabelSettings()
  const rule = useLabellingRule(settings)
  const hasPrinted = ref(false)
  const showReminder = ref(false)
  const leave = useLeaving()

  const allTicked = computed(() => rows.value.every(({ checked }) => checked))
  const labelCount = computed(() =>
    rows.value.reduce((sum, row) => sum + (row.checked ? row.printCount : 0), 0),
  )

  function tickAll() {
    const checked = !allTicked.value
    for (const row of rows.value) row.checked = checked
  }

  /** Whether the server still has to hear of the printing; undefined while that has to be read from the order. */
  let reportIsDue: Promise<boolean | undefined> | boolean | undefined = false

  async function awaitsLabels() {
    const fields = { shareId: rows.value[0]?.shareId }
    if (!fields.shareId) return false
    const reply = await getData<{ status?: string | number | null }>(
      '/client/applet/bookShare/detail',
      fields,
    )
    return success(reply) ? Number(reply.data?.status) === awaitingLabels : undefined
  }

  onLoad(() => {
    void session.reconnect()
    if (!forBooks) return
    void settings.load().then(rule.openIfDue)
    reportIsDue = awaitsLabels()
  })

  /** False when the server refuses. Only its agreement counts as reported; before that every call tries again. */
  async function report() {
    if (!((await reportIsDue) ?? (await (reportIsDue = awaitsLabels())))) return true
    const path = `/client/applet/bookShare/finishPrint?shareId=${shareId.split(',').map(encodeURIComponent)}`
    const reply = await post(path, {}, true)
    reportIsDue = success(reply) ? false : undefined
    return isLost(reply) || success(reply)
  }

  const print = useAction(async () => {
    if (forBooks && !settings.look.value && session.device.value) await settings.load()
    const look = settings.look.value ?? {}
    const draw = (row: LabelItem) => (forBooks ? bookLabel(row, look) : shelfLabel(row))
    if (!(await session.print(rows.value, draw, ({ id }) => id && labelCameOut(id)))) return
    hasPrinted.value = true
    if (forBooks) showReminder.value = await report()
    else showToast('打签成功', { duration: 1000 })
  })

  /** Tries a failed report once more, so that no label has to be printed again for it. */
  const finish = useAction(async () => {
    await report()
    await leave()
  })

  return {
    forBooks,
    rows,
    allTicked,
    labelCount,
    tickAll,
    session,
    settings,
    rule,
    hasPrinted,
    showReminder,
    print,
    finish,
  }
}
