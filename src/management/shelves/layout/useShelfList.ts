import { reactive } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { isLost, post, postJson, success } from '@/foundation/request'
import { showModal } from '@/runtime/overlays'
import type { BookLattice, BookShelf } from '../../common/bookShelf'
import { say } from '../../common/say'
import { useShelfLattices } from '../useShelfLattices'
import { isEnabled, placeAfterDeletion } from './shelfForm'

const paths = {
  enable: '/client/applet/bookShelf/enable',
  disable: '/client/applet/bookShelf/disable',
  delete: '/client/applet/bookShelf/delete',
}

/** The shelves of the shelf page. The selection is a place in the strip, and keeps it through reloads. */
export function useShelfList(warehouseCode: string) {
  const browser = useShelfLattices(() => warehouseCode, {
    shelfFields: { status: '', itemCountFlag: true },
    latticeFields: ({ status }) => ({ statusFlag: String(status) !== '0', itemCountFlag: true }),
  })
  const { shelves, lattices } = browser
  const place = reactive({ page: 0, position: 0 })
  const expanded = reactive(new Set<string>())

  const atPlace = (all: BookShelf[]) => all[place.page * 10 + place.position]
  const load = () => browser.load(atPlace)

  function choose(shelf: BookShelf) {
    place.position = shelves.value!.indexOf(shelf) % 10
    expanded.clear()
    void browser.choose(shelf)
  }

  const marking = new Set<string>()

  async function toggleFull({ latticeCode, capacityMaxType: before }: BookLattice) {
    if (marking.has(latticeCode)) return
    marking.add(latticeCode)
    const capacityMaxType = Number(before) === 1 ? '2' : '1'
    lattices.update(latticeCode, (lattice) => ({ ...lattice, capacityMaxType }))
    const reply = await postJson('/client/applet/bookLattice/update', { latticeCode, capacityMaxType })
    if (success(reply)) say('操作成功')
    marking.delete(latticeCode)
    await lattices.reload()
  }

  /** True when the shelves have to be read again, also after a lost answer: only they tell what has become of it. */
  async function confirmed(content: string, path: string, { shelfCode }: BookShelf, done: string) {
    if (!(await showModal({ title: '提示', content }))) return false
    const reply = await post(path, { shelfCode })
    if (success(reply)) say(done)
    return success(reply) || isLost(reply)
  }

  const toggleUse = useAction(async (shelf: BookShelf, done: () => void) => {
    const [question, path] = isEnabled(shelf)
      ? ['确定要停用吗？', paths.disable]
      : ['确定要启用吗？', paths.enable]
    if (!(await confirmed(question, path, shelf, '操作成功'))) return
    done()
    await load()
  })

  const remove = useAction(async (shelf: BookShelf, done: () => void) => {
    if (!(await confirmed('确定要删除吗？', paths.delete, shelf, '删除成功'))) return
    done()
    const before = shelves.value!.length
    await browser.load((all) => {
      if (all.length < before) Object.assign(place, placeAfterDeletion(place, before))
      return atPlace(all)
    })
  })

  return { ...browser, place, expanded, load, choose, toggleFull, toggleUse, remove }
}
