import { computed, ref } from 'vue'
import { loginBetween } from '@/foundation/login/loginBetween'
import { showToast } from '@/runtime/overlays'
import type { Person } from '../../people/person'
import { useTicks } from '../../people/useTicks'
import { useDirectList } from '../../useDirectList'
import { useChange } from '../common/useChange'
import { useLoad } from '../common/useLoad'
import { confirm, warehouseAccess } from '../organizeAdminClient'

type Staff = Person & { adminLevel?: string | number | null }

export function usePavilionStaff(warehouseCode: string) {
  const adding = ref(false)
  let userName = ''

  const access = useLoad(() =>
    warehouseAccess.get<{ canManageAdmins?: boolean | null }>('state', { warehouseCode }),
  )
  const canEdit = computed(() => !!access.data?.canManageAdmins)
  const list = useDirectList<Staff>(
    (paging) => warehouseAccess.get('people', { warehouseCode, admins: true, userName, ...paging }),
    { key: ({ userId }) => userId },
  )
  const people = computed(() => list.rows.value.map((row) => ({ ...row, userLevel: row.adminLevel })))
  const ticked = useTicks(
    () => '3',
    () => people.value,
  )
  const { change, busy } = useChange()

  function reload() {
    ticked.clear()
    return list.restart()
  }

  const hasLoggedIn = loginBetween()

  async function initialize() {
    const goesOn = hasLoggedIn()
    if (warehouseCode && (await access.load())) await (goesOn ? list.reload() : reload())
  }

  function filter(text: string) {
    userName = text.trim()
    return reload()
  }

  async function send(operation: string, fields: object, done: string) {
    await warehouseAccess.post(operation, { warehouseCode, ...fields })
    showToast(done)
    adding.value = false
    await initialize()
  }

  const add = ({ userId }: Person) => change(() => send('addAdmin', { userId }, '添加成功'))

  const remove = () =>
    change(async () => {
      const userIds = ticked.checkedArr.value
      if (await confirm('确定删除选中的人员？')) await send('removeAdmin', { userIds }, '删除成功')
    })

  const handOver = () =>
    change(async () => {
      const [heir] = ticked.tickedRows()
      if (heir && (await confirm(`确定将当前书阁超级管理员移交给“${heir.userName ?? ''}”？`)))
        await send('transferSuper', { userId: heir.userId }, '移交成功')
    })

  return { access, canEdit, list, people, ticked, adding, busy, initialize, filter, add, remove, handOver }
}
