import { markRaw, shallowReactive, shallowRef, type Component } from 'vue'
import { pageStack, topPage, type Page } from './openPages'
import { networkFailure } from './networkFailure'

export interface Notice {
  kind: 'toast' | 'loading'
  text: string
  icon?: 'success' | 'fail'
  /** Blocks taps on the page underneath. */
  mask: boolean
}

export interface ModalOptions {
  title?: string
  content?: string
  showCancel?: boolean
  cancelText?: string
  confirmText?: string
}

export interface Panel {
  key: number
  component: Component
  props: Record<string, unknown>
  close: (result?: unknown) => void
  /** The page over which it opened. */
  page?: Page
}

/** The current toast or loading overlay; a new one replaces the old. */
export const notice = shallowRef<Notice>()
export const panels = shallowReactive<Panel[]>([])

let timer: ReturnType<typeof setTimeout> | undefined

function show(next: Notice, duration: number) {
  clearTimeout(timer)
  notice.value = next
  if (duration) timer = setTimeout(() => (notice.value = undefined), duration)
}

export interface ToastOptions {
  icon?: Notice['icon']
  duration?: number
  mask?: boolean
}

export function showToast(text: string, { icon, duration = 1500, mask = false }: ToastOptions = {}) {
  if (text) show({ kind: 'toast', text, icon, mask }, duration)
}

/** Covers the page until `hideLoading`, or until another page comes to the top. */
export function showLoading(text = '', mask = true) {
  show({ kind: 'loading', text, mask }, 0)
}

function hide(kind: Notice['kind']) {
  if (notice.value?.kind !== kind) return
  clearTimeout(timer)
  notice.value = undefined
}

export const hideToast = () => hide('toast')
export const hideLoading = () => hide('loading')

let lastPanel = 0

/** A page that opens covers the panels of the page below too; they are there again on the way back. */
export const isCovered = ({ page }: Panel) => !!page && page !== topPage() && pageStack.includes(page)

/**
 * Shows a component on top of everything until it emits `done`. Resolves with the emitted value, or undefined if
 * dismissed.
 */
export function openPanel<T = unknown>(
  component: Component,
  props: Record<string, unknown> = {},
): Promise<T | undefined> {
  return new Promise((resolve) => {
    const key = ++lastPanel
    const close = (result?: unknown) => {
      const at = panels.findIndex((panel) => panel.key === key)
      if (at < 0) return
      panels.splice(at, 1)
      resolve(result as T | undefined)
    }
    panels.push({ key, component: markRaw(component), props, close, page: topPage() })
  })
}

/** Waits for the code of what was tapped. In a browser without a network it fails, which is said as for a request. */
export async function tappedCode<Code>(load: Promise<Code>): Promise<Code | undefined> {
  try {
    return await load
  } catch {
    showToast(networkFailure, { duration: 2000 })
  }
}

export const panelCode = async <Panel>(load: Promise<{ default: Panel }>) => (await tappedCode(load))?.default

/** Closes the topmost panel, as the back key does. False when none is open. */
export function closePanel() {
  const panel = panels.findLast((each) => !isCovered(each))
  panel?.close()
  return !!panel
}

/** Asks with one or two buttons. True when the user confirms. */
export async function showModal(options: ModalOptions): Promise<boolean> {
  const component = await panelCode(import('./modalPanel.vue'))
  return !!component && (await openPanel<boolean>(component, { ...options })) === true
}

/** Shows an action sheet. Resolves with the chosen index, or -1. */
export async function showActionSheet(items: string[], title = ''): Promise<number> {
  const component = await panelCode(import('./actionSheetPanel.vue'))
  return (component && (await openPanel<number>(component, { items, title }))) ?? -1
}
