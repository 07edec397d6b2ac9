import { computed, ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { getData, post, success } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { onLoad, usePage } from '@/runtime/pages'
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
  const rule = useLabellingRule()
  const hasPrinted = ref(false)
  const showReminder = ref(false)

  const allTicked = computed(() => rows.value.every(({ checked }) => checked))
  const labelCount = computed(() =>
    rows.value.reduce((sum, row) => sum + (row.checked ? row.printCount : 0), 0),
  )

  function tickAll() {
    const checked = !allTicked.value
    for (const row of rows.value) row.checked = checked
  }

  /** Whether the server still has to hear of the printing; undefined while the order could not be read. */
  let reportIsDue: Promise<boolean | undefined> | boolean = false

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
    if (!forBooks) return
    void settings.load()
    void rule.openIfDue()
    reportIsDue = awaitsLabels()
  })

  /** False when the server refuses. Without an answer the next completed job reports again. */
  async function report() {
    if (!((await reportIsDue) ?? (await (reportIsDue = awaitsLabels())))) return true
    const path = `/client/applet/bookShare/finishPrint?shareId=${shareId.split(',').map(encodeURIComponent)}`
    const reply = await post(path, {}, true)
    reportIsDue = !reply
    return !reply || success(reply)
  }

  const print = useAction(async () => {
    if (forBooks && !settings.look.value && session.device.value) await settings.load()
    const look = settings.look.value ?? {}
    if (!(await session.print(rows.value, (row) => (forBooks ? bookLabel(row, look) : shelfLabel(row)))))
      return
    hasPrinted.value = true
    if (forBooks) showReminder.value = await report()
    else showToast('打签成功', { duration: 1000 })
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
  }
}
