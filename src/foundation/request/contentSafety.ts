import { hideLoading, hideToast, isCovered, panels, showModal } from '@/runtime/overlays'
import { topPage, type Page } from '@/runtime/pages'

/** The strings sent in a request, indexed by `contentKey`. */
type ContentSnapshot = Map<string, string>

interface Segment {
  text: string
  highlight: boolean
}

export interface Preview {
  key: string
  segments: Segment[]
}

interface ContentSafetyFeedback {
  message: string
  previews: Preview[]
}

interface Envelope {
  resultCode?: string
  resultDes?: string | null
  data?: unknown
}

/** The content-safety check has refused a text. */
export const isTextRejected = (reply: Envelope | undefined) => reply?.resultCode === '002004'

interface Highlight {
  contentKey?: string
  ranges?: unknown
}

interface Host {
  page: Page | undefined
  show: (feedback: ContentSafetyFeedback) => void
}

const hosts: Host[] = []

/** Length and two rolling hashes of a text, computed by the server in the same way. */
export function contentKey(text: string) {
  let first = 0
  let second = 5381
  for (let at = 0; at < text.length; at++) {
    const unit = text.charCodeAt(at)
    first = (Math.imul(first, 31) + unit) >>> 0
    second = (Math.imul(second, 65599) + unit) >>> 0
  }
  return `${text.length}:${first.toString(16)}:${second.toString(16)}`
}

function queryValues(path: string) {
  const pieces = (path.split('?')[1] ?? '').split('&').filter((piece) => piece.includes('='))
  return pieces.map((piece) => {
    try {
      return decodeURIComponent(piece.slice(piece.indexOf('=') + 1).replaceAll('+', ' '))
    } catch {
      return ''
    }
  })
}

/** Records the strings a request sends, so that a moderation rejection can quote them. */
export function snapshotContentTexts(fields: unknown, path: string): ContentSnapshot {
  const snapshot: ContentSnapshot = new Map()
  const seen = new Set<object>()
  const walk = (value: unknown) => {
    if (typeof value === 'string') {
      if (value) snapshot.set(contentKey(value), value)
    } else if (typeof value === 'object' && value && !seen.has(value)) {
      seen.add(value)
      Object.values(value).forEach(walk)
    }
  }
  walk(fields)
  walk(queryValues(path))
  return snapshot
}

/** Cuts a text into plain and rejected pieces; empty when no range fits the text. */
export function highlightSegments(text: unknown, ranges: unknown): Segment[] {
  if (typeof text !== 'string' || !Array.isArray(ranges)) return []
  const fits = (range: unknown): range is [number, number] =>
    Array.isArray(range) &&
    range.length === 2 &&
    range.every(Number.isInteger) &&
    range[0] >= 0 &&
    range[0] < range[1] &&
    range[1] <= text.length
  const merged: [number, number][] = []
  for (const [start, end] of ranges.filter(fits).sort((a, b) => a[0] - b[0])) {
    const last = merged.at(-1)
    if (last && start <= last[1]) last[1] = Math.max(last[1], end)
    else merged.push([start, end])
  }
  if (!merged.length) return []

  const segments: Segment[] = []
  const add = (start: number, end: number, highlight: boolean) => {
    if (start < end) segments.push({ text: text.slice(start, end), highlight })
  }
  let from = 0
  for (const [start, end] of merged) {
    add(from, start, false)
    add(start, end, true)
    from = end
  }
  add(from, text.length, false)
  return segments
}

function previewsOf(data: unknown, snapshot: ContentSnapshot) {
  const highlights = (data as { highlights?: unknown } | null | undefined)?.highlights
  const previews = new Map<string, Preview>()
  for (const entry of Array.isArray(highlights) ? (highlights as (Highlight | null)[]) : []) {
    const key = entry?.contentKey
    if (!key || previews.has(key)) continue
    const segments = highlightSegments(snapshot.get(key), entry.ranges)
    if (segments.length) previews.set(key, { key, segments })
  }
  return [...previews.values()]
}

/** Shows the user which texts the server rejected. False when the reply is no such rejection. */
export function showContentSafetyFeedback(envelope: Envelope | undefined, snapshot: ContentSnapshot) {
  if (!envelope || !isTextRejected(envelope)) return false
  const message = envelope.resultDes ?? ''
  const previews = previewsOf(envelope.data, snapshot)
  hideLoading()
  hideToast()
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()

  const page = topPage()
  const host = hosts.findLast((each) => each.page === page)
  // The notice is a part of the page: a dialog over all pages, as for joining, would hide it.
  if (host && panels.every(isCovered)) host.show({ message, previews })
  else void showModal({ title: '提示', content: message, showCancel: false, confirmText: '去修改' })
  return true
}

/**
 * Registers the component that shows rejections on a page (by default the top one). Returns the unregister function.
 */
export function registerContentSafetyHost(show: Host['show'], page = topPage()) {
  const host: Host = { page, show }
  hosts.push(host)
  return () => {
    const at = hosts.indexOf(host)
    if (at >= 0) hosts.splice(at, 1)
  }
}
