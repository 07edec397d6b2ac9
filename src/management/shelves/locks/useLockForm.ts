import { ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { useUnsaved } from '@/foundation/navigation/useUnsaved'
import { showActionSheet } from '@/runtime/overlays'
import { onBackPress, onLoad, usePage } from '@/runtime/pages'
import { readLock } from '../../common/openLock'
import { codesIn, latticeChanges, openRoleList, sendLock, typeList } from './smartLocks'
import type { LockForm, SmartLock } from './smartLocks'
import { usePavilionChoices } from './usePavilionChoices'
import { say } from '../../common/say'

const noLock = { serialNumber: '', lockMacAddress: '', lockMacPassword: '', lockMacSecret: '' }
const blank = { ...noLock, type: '1', openPermisType: '1', remark: '' }

async function pick(title: string, choices: { value: string; text: string }[]) {
  const texts = choices.map(({ text }) => text)
  return choices[await showActionSheet(texts, title)]?.value
}

export function useLockForm() {
  const { warehouseCode = '', id: editedId, workType } = usePage().query
  const leave = useLeaving()
  const { warehouseList, loadPavilions } = usePavilionChoices()

  const editing = workType === '1'
  const view = ref<'form' | 'lattices' | 'locks'>('form')
  const state = ref<'loading' | 'failed' | 'ready'>(editedId ? 'loading' : 'ready')
  const lockForm = ref<LockForm>({ ...blank, warehouseCode, bookLattices: '' })
  /** The pavilion whose shelves the lattice picker lists. */
  const codeWarehouse = ref(warehouseCode)
  let id = editedId
  let oldBookLattices: LockForm['bookLattices']
  let changes = latticeChanges('', [])

  async function load() {
    if (!editedId) return
    state.value = 'loading'
    const lock = await readLock(editedId)
    state.value = lock ? 'ready' : 'failed'
    if (!lock) return
    lockForm.value = lock
    codeWarehouse.value = lock.warehouseCode || warehouseCode
    oldBookLattices = lock.bookLattices
  }
  onLoad(load)

  useUnsaved(() => (state.value === 'ready' ? lockForm.value : undefined))
  const showForm = () => void (view.value = 'form')
  onBackPress(() => {
    if (view.value === 'form') return false
    showForm()
    return true
  })

  async function chooseType() {
    if (await pick('类型', typeList.slice(0, 1))) Object.assign(lockForm.value, blank)
  }

  const choosePavilion = useAction(async () => {
    if (!warehouseList.value.length) await loadPavilions()
    const code = warehouseList.value.length ? await pick('所属书阁', warehouseList.value) : undefined
    if (!code || code === lockForm.value.warehouseCode) return
    lockForm.value.warehouseCode = codeWarehouse.value = code
    // The chosen lattices stand in the other pavilion.
    editShelf([])
  })

  async function chooseOpenRole() {
    const role = await pick('开门权限', openRoleList)
    if (role) lockForm.value.openPermisType = role
  }

  function editSmart(lock: SmartLock) {
    const { serialNumber, lockMacAddress, lockMacPassword, lockMacSecret } = lock
    Object.assign(lockForm.value, { serialNumber, lockMacAddress, lockMacPassword, lockMacSecret })
    id = lock.id
    showForm()
  }

  function editShelf(codes: string[]) {
    if (id) changes = latticeChanges(oldBookLattices, codes)
    lockForm.value.bookLattices = codes.join(',')
    showForm()
  }

  const saveLock = useAction(async () => {
    if (!lockForm.value.serialNumber) return say('请选择智能锁')
    if (!codesIn(lockForm.value.bookLattices).length) return say('请选择关联格子')
    if (!(await sendLock(lockForm.value, id ? { id, ...changes } : undefined))) return
    say('保存成功')
    await leave()
  })

  const choices = { chooseType, choosePavilion, chooseOpenRole, editSmart, editShelf }
  return {
    editing,
    view,
    state,
    lockForm,
    codeWarehouse,
    warehouseList,
    load,
    showForm,
    saveLock,
    ...choices,
  }
}
