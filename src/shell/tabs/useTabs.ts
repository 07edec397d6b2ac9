import { nextTick, ref, shallowReactive, watch } from 'vue'
import { usePage } from '@/runtime/pages'
import { tabs, type TabContents } from './tabContents'

/** The five tabs: which one shows, what it holds, and where it was scrolled to. */
export function useTabs() {
  const page = usePage()
  const state = ref(-1)
  const contents = shallowReactive<Partial<TabContents>>({})
  const places = new Map<number, number>()

  async function showTab(tab: number) {
    if (page.scroller) places.set(state.value, page.scroller.scrollTop)
    state.value = tab
    await nextTick()
    if (page.scroller) page.scroller.scrollTop = places.get(tab) ?? 0
  }

  // If the tab's content is still loading, call its `init` once it has mounted.
  let waiting = false
  function initShown() {
    const content = contents[tabs[state.value]?.content ?? 'homeIndex']
    waiting = !content
    if (content && 'init' in content) void content.init()
  }
  watch(contents, () => waiting && initShown())

  /** The home tab's content while it is in sight. */
  const home = () => (state.value === 0 ? contents.homeIndex : undefined)

  /** The `ref` of a tab's content. */
  const holder = (name: keyof TabContents) => (content: unknown) =>
    Object.assign(contents, { [name]: content ?? undefined })

  return { state, contents, holder, home, showTab, initShown }
}
