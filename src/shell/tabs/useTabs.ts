import { nextTick, shallowReactive, toRef, watch } from 'vue'
import { shellTabs } from '@/foundation/navigation/back'
import { useKept } from '@/foundation/navigation/useKept'
import { usePage } from '@/runtime/pages'
import { tabs, type TabContents } from './tabContents'

/** The five tabs: which one shows, and what it holds. */
export function useTabs() {
  const page = usePage()
  /** Known from the start where a reload has made the shell anew: its query was followed before. */
  const state = toRef(useKept({ tab: -1 }), 'tab')
  const contents = shallowReactive<Partial<TabContents>>({})
  let mallPlace = 0

  /** A tab opens at its top, except the points mall, which keeps its place. */
  async function showTab(tab: number) {
    if (state.value === shellTabs.mall) mallPlace = page.scroller?.scrollTop ?? 0
    state.value = tab
    await nextTick()
    if (page.scroller) page.scroller.scrollTop = tab === shellTabs.mall ? mallPlace : 0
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
  const home = () => (state.value === shellTabs.home ? contents.homeIndex : undefined)

  /** The `ref` of a tab's content. */
  const holder = (name: keyof TabContents) => (content: unknown) =>
    Object.assign(contents, { [name]: content ?? undefined })

  return { state, contents, holder, home, showTab, initShown }
}
