import { shallowReactive } from 'vue'

/** A row on the screen. Its `key` stays the same while the row gets its id and the list is reloaded. */
export interface Line<Row> {
  readonly key: number
  readonly row: Row
  /** The server is known to hold the row as it stands here. */
  readonly saved: boolean
}

let lastKey = 0

/**
 * One list of a check, kept in step with the server's. A save doesn't answer with the ids of new rows, so after each
 * one the stored rows have to be merged in before the next: a row that is sent again without its id is stored twice.
 * `likeness` tells which stored row a new one has become.
 */
export function rowList<Row extends { id?: string | null }>(likeness: (row: Row) => unknown) {
  const list = shallowReactive({
    lines: [] as Line<Row>[],
    /** Ids of stored rows that were removed here and are still on the server. */
    deletedIds: [] as string[],
  })
  /** The list as it last went out, if the server may have taken it; and every id that was known then. */
  let sent: { lines: Line<Row>[]; known: Set<unknown>; confirmed?: boolean; arrived?: boolean } | undefined

  const find = (key?: number) => list.lines.find((line) => line.key === key)

  /** Replaces the row with this key, which keeps its id; without one the row is appended. Gives its key. */
  function put(row: Row, key?: number) {
    const old = find(key)
    const line = { key: old?.key ?? ++lastKey, row: old ? { ...row, id: old.row.id } : row, saved: false }
    list.lines = old ? list.lines.map((one) => (one === old ? line : one)) : [...list.lines, line]
    return line.key
  }

  function remove(key: number) {
    const id = find(key)?.row.id
    if (id) list.deletedIds = [...list.deletedIds, id]
    list.lines = list.lines.filter((line) => line.key !== key)
  }

  /** Takes the list for a save, perhaps without one row that stays here until the server has agreed. */
  function send(without?: number) {
    const lines = list.lines.filter(({ key }) => key !== without)
    const leftOut = find(without)?.row.id
    const deletedIds = [...list.deletedIds, ...(leftOut ? [leftOut] : [])]
    const own: typeof sent = (sent = {
      lines,
      known: new Set([...lines.map(({ row }) => row.id), ...deletedIds]),
    })
    return {
      rows: lines.map(({ row }) => row),
      deletedIds,
      confirm() {
        own.confirmed = true
        list.lines = list.lines
          .filter(({ key }) => key !== without)
          .map((line) => (lines.includes(line) ? { ...line, saved: true } : line))
        list.deletedIds = list.deletedIds.filter((id) => !deletedIds.includes(id))
      },
      /** The server has refused and stored nothing. */
      withdraw: () => (sent = undefined),
    }
  }

  /** The order tells that the list has arrived, though no answer did: what is stored like it is what was sent. */
  function arrived() {
    if (sent) sent.arrived = true
  }

  /** The key that each stored row has here, also for a row that was removed while its save was under way. */
  function keysOf(stored: Row[]) {
    const keyById = new Map(list.lines.filter(({ row }) => row.id).map(({ row, key }) => [row.id, key]))
    const keys = stored.map(({ id }) => keyById.get(id))
    if (!sent) return keys
    const { lines, known, confirmed } = sent
    const isFree = (index: number) => index < stored.length && !keys[index] && !known.has(stored[index]!.id)
    lines.forEach(({ key, row }, place) => {
      if (keys.includes(key) || stored.some(({ id }) => id && id === row.id)) return
      const alike = stored.findIndex((one, index) => isFree(index) && likeness(one) === likeness(row))
      if (alike >= 0) keys[alike] = key
      else if (confirmed && isFree(place)) keys[place] = key
    })
    return keys
  }

  /** Takes over the server's rows, and keeps what was added, changed or removed here and isn't among them. */
  function merge(stored: Row[]) {
    const keys = keysOf(stored)
    const deletedIds: string[] = []
    const lines = stored.flatMap((row, index): Line<Row>[] => {
      const line = find(keys[index])
      const isRemoved = keys[index] ? !line : list.deletedIds.includes(row.id ?? '')
      if (isRemoved && row.id) deletedIds.push(row.id)
      if (isRemoved) return []
      const isOurs = line && sent?.arrived && sent.lines.includes(line)
      if (line && !line.saved && !isOurs) return [{ ...line, row: { ...line.row, id: row.id } }]
      return [{ key: line?.key ?? ++lastKey, row, saved: true }]
    })
    const unstored = list.lines
      .filter(({ key, saved }) => !saved && !keys.includes(key))
      .map((line) => (line.row.id ? { ...line, row: { ...line.row, id: '' } } : line))
    Object.assign(list, { lines: [...lines, ...unstored], deletedIds })
    sent = undefined
  }

  return Object.assign(list, { find, put, remove, send, arrived, merge, awaitsMerge: () => !!sent })
}
