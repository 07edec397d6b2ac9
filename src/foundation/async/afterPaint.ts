import { defineAsyncComponent, type Component } from 'vue'

/** Resolves when what the page shows now has been painted. */
const painted = () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))

/** A component that the first picture can do without: its code is fetched once that has been painted. */
export const afterPaint = <Content extends Component>(load: () => Promise<{ default: Content }>) =>
  defineAsyncComponent<Content>(() => painted().then(load))
