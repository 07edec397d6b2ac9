import { ref, watch } from 'vue'
import { usePagedList } from '@/foundation/async/usePagedList'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { inPassing, success, type Reply, type Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'

type Answer = Promise<Reply<Rows<Pavilion> | Pavilion[]> | undefined>

const pavilionKinds = ['全部', '综合', '儿童', '内部']
export const insideKind = 3

interface Sources {
  /** The public pavilions of a class; a bare list is complete, a page has a successor. */
  ask: (fields: { warehouseClassType: '' | number; pageNum: number; pageSize: number }) => Answer
  /** The members-only pavilions that the reader has joined. Without it there is no tab for them. */
  joined?: () => Answer
  /** "全部" begins with the joined ones. */
  joinedFirst?: boolean
  pageSize?: number
}

/** Pavilions under the tabs of their kinds. Start it with `list.reload()`; a change of `kind` reloads by itself. */
export function usePavilionList({ ask, joined, joinedFirst = true, pageSize }: Sources) {
  const kind = ref(0)
  let inside: Awaited<Answer>

  async function askInside() {
    if (!success(inside)) inside = await joined?.()
    return inside
  }

  async function load(pageNum: number, pageSize: number) {
    if (kind.value === insideKind) return askInside()
    const [reply, first] = await Promise.all([
      ask({ warehouseClassType: kind.value || '', pageNum, pageSize }),
      // Visitors have joined none, and see the public ones.
      joinedFirst && !kind.value && pageNum === 1 ? inPassing(askInside) : undefined,
    ])
    if (!success(reply)) return reply
    const page = Array.isArray(reply.data) ? undefined : reply.data
    return { ...reply, data: { ...page, list: [...rowsIn(first?.data), ...rowsIn(reply.data)] } }
  }

  const list = usePagedList<Pavilion>(load, { key: ({ warehouseCode }) => warehouseCode, pageSize })
  watch(kind, () => list.reload({ clear: true }))

  return { list, kind, tabs: joined ? pavilionKinds : pavilionKinds.slice(0, insideKind) }
}
