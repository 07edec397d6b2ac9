import type { HTMLAttributes } from 'vue'

declare module 'vue' {
  /** What any component passes on to its root element without declaring it; `data-*` is in tsconfig.json. */
  interface ComponentCustomProps extends Pick<HTMLAttributes, 'role' | 'tabindex' | 'inert'> {
    // eslint-disable-next-line @typescript-eslint/no-explicit-any -- a component may emit a click of its own
    onClick?: (event: any) => void
  }
}
