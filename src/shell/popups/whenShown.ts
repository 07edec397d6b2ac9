import { defineAsyncComponent, defineComponent, h, type Component } from 'vue'

/** A popup whose code is fetched when its `show` first turns true. It then stays, for its leave transition. */
export function whenShown<Popup extends Component>(load: () => Promise<{ default: Popup }>) {
  const popup = defineAsyncComponent<Component>(load)
  return defineComponent({
    inheritAttrs: false,
    setup(_, { attrs }) {
      let wanted = false
      return () => (wanted ||= !!attrs.show) && h(popup, attrs)
    },
  }) as unknown as Popup
}
