import { ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { useUnsaved } from '@/foundation/navigation/useUnsaved'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { showActionSheet } from '@/runtime/overlays'
import { onBackPress, onLoad, usePage } from '@/runtime/pages'
import { readLock } from '../../common/openLock'
import { codesIn, latticeChanges, openRoleList, sendLock } from './smartLocks'
import type { LockForm, SmartLock } from './smartLocks'
import { usePavilionChoices } from './usePavilionChoices'
import { say } from '../../common/say'

const blank = {
  serialNumber: '',
  lockMacAddress: '',
  lockMacPassword: '',
  lockMacSecret: '',
  type: '1',
  openPermisType: '1',
  remark: '',
  bookLattices: '',
}

export function useLockForm() {
  const { warehouseCode = '', id: editedId, workType } = usePage().query
  const leave = useLeaving()
  const { pavilions, loadPavilions, nameOf } = usePavilionChoices()

  const editing = workType === '1'
  const view = ref<'form' | 'lattices' | 'locks'>('form')
  const state = ref<'loading' | 'failed' | 'ready'>(editedId ? 'loading' : 'ready')
  const lockForm = ref<LockForm>({ ...blank, warehouseCode })
  /** The pavilion whose shelves the lattice picker lists. */
  const codeWarehouse = ref(warehouseCode)
  let id = editedId
  let oldBookLattices: LockForm['bookLattices']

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

  const choosingPavilion = ref(false)
  const choosePavilion = useAction(async () => {
    if (!pavilions.value.length) await loadPavilions()
    choosingPavilion.value = pavilions.value.length > 0
  })

  function changePavilion({ warehouseCode }: Pavilion) {
    const code = String(warehouseCode)
    if (code === String(lockForm.value.warehouseCode)) return
    lockForm.value.warehouseCode = codeWarehouse.value = code
    // The chosen lattices stand in the other pavilion.
    editShelf([])
  }

  async function chooseOpenRole() {
    const texts = openRoleList.map(({ text }) => text)
    const role = openRoleList[await showActionSheet(texts, '开门权限')]
    if (role) lockForm.value.openPermisType = role.value
  }

  function editSmart(lock: SmartLock) {
    const { serialNumber, lockMacAddress, lockMacPassword, lockMacSecret } = lock
    Object.assign(lockForm.value, { serialNumber, lockMacAddress, lockMacPassword, lockMacSecret })
    id = lock.id
    showForm()
  }

  function editShelf(codes: string[]) {
    lockForm.value.bookLattices = codes.join(',')
    showForm()
  }

  const saveLock = useAction(async () => {
    if (!lockForm.value.serialNumber) return say('请选择智能锁')
    const codes = codesIn(lockForm.value.bookLattices)
    if (!codes.length) return say('请选择关联格子')
    const update = id ? { id, ...latticeChanges(oldBookLattices, codes) } : undefined
    if (!(await sendLock(lockForm.value, update))) return
    say('保存成功')
    await leave()
  })

  const choices = { choosePavilion, changePavilion, chooseOpenRole, editSmart, editShelf }
  return {
    editing,
    view,
    state,
    lockForm,
    codeWarehouse,
    pavilions,
    nameOf,
    choosingPavilion,
    load,
    showForm,
    saveLock,
    ...choices,
  }
}
