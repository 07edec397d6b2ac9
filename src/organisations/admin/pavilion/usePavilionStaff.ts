import { computed, ref } from 'vue'
import { ticksStay } from '@/foundation/login/ticksStay'
import { showToast } from '@/runtime/overlays'
import { areGone, isSuperAdmin, personIn, type Person } from '../../people/person'
import { useTicks } from '../../people/useTicks'
import { useDirectList } from '../../useDirectList'
import { directStep } from '../common/directStep'
import { useChange } from '../common/useChange'
import { useLoad } from '../common/useLoad'
import { confirm, warehouseAccess } from '../organizeAdminClient'

type Staff = Person & { adminLevel?: string | number | null }

interface Change {
  operation: string
  fields: object
  isDone: (staff: Person[]) => boolean
  text: string
}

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
    () => 'admins',
    () => people.value,
  )
  const { change, busy } = useChange()

  function reload() {
    ticked.clear()
    return list.restart()
  }

  const stay = ticksStay()

  async function initialize() {
    const goesOn = stay()
    if (warehouseCode && (await access.load())) await (goesOn ? list.reload() : reload())
  }

  function filter(text: string) {
    userName = text.trim()
    return reload()
  }

  const send = directStep({
    send: ({ operation, fields }: Change) => warehouseAccess.post(operation, { warehouseCode, ...fields }),
    async read() {
      // Without its list the page keeps its buttons for the next try.
      if ((await list.reload()) && (await access.load())) return people.value
    },
    isDone: (staff, { isDone }) => isDone(staff),
    done(_reply, { text }) {
      showToast(text)
      adding.value = false
      ticked.clear()
    },
  })

  const add = ({ userId }: Person) =>
    change(() =>
      send({
        operation: 'addAdmin',
        fields: { userId },
        isDone: (staff) => !!personIn(staff, userId),
        text: '添加成功',
      }),
    )

  const remove = () =>
    change(async () => {
      const userIds = ticked.checkedArr.value
      const isDone = (staff: Person[]) => areGone(staff, userIds)
      if (await confirm('确定删除选中的人员？'))
        await send({ operation: 'removeAdmin', fields: { userIds }, isDone, text: '删除成功' })
    })

  const handOver = () =>
    change(async () => {
      const [heir] = ticked.tickedRows()
      if (!heir || !(await confirm(`确定将当前书阁超级管理员移交给“${heir.userName ?? ''}”？`))) return
      const { userId } = heir
      const isDone = (staff: Person[]) => isSuperAdmin(personIn(staff, userId))
      await send({ operation: 'transferSuper', fields: { userId }, isDone, text: '移交成功' })
    })

  return { access, canEdit, list, people, ticked, adding, busy, initialize, filter, add, remove, handOver }
}
