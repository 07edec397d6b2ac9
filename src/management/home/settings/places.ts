import type { Pavilion } from '@/foundation/records/bookWarehouse'

/** The three places of a pavilion, by the field that holds each one's lattices or name. */
export const places = {
  shareBookPosition: {
    title: '共享放置点',
    row: '共享书放置点',
    kindField: 'shareBookPositionType',
    kinds: ['指定格子', '自定义', '书篮'],
    nameRow: '自定义放置点名称',
    photoField: 'shareBookPositionImage',
    photoRow: '放置点照片（横拍）',
    clearPositionType: '1',
  },
  returnPositionLattice: {
    title: '还书放置点',
    row: '还书放置点',
    kindField: 'returnPositionType',
    kinds: ['指定格子', '自定义', '书篮', '还至原位'],
    nameRow: '自定义放置点名称',
    photoField: 'returnPositionImage',
    photoRow: '放置点照片',
    clearPositionType: '2',
  },
  borrowBookPosition: {
    title: '取书点',
    row: '取书点',
    kindField: 'borrowPositionType',
    kinds: ['图书所在格子', '自定义'],
    nameRow: '自定义取书点名称',
    photoField: 'borrowPositionImage',
    photoRow: '取书点照片',
    // The server's delete call knows only the other two photos.
    clearPositionType: undefined,
  },
} as const

export type PlaceType = keyof typeof places

export const longestName = 12

/** The server counts a place's kinds from 1. */
export const kindName = (type: PlaceType, kind: unknown) => places[type].kinds[Number(kind) - 1]

/** What a place's row shows: its own name, or else its kind. */
export function placeText(record: Pavilion, type: PlaceType) {
  const kind = kindName(type, record[places[type].kindField])
  return kind === '自定义' ? record[type] : kind
}

/** Why a place can't be saved; undefined when it can. */
export function placeFault(type: PlaceType, kind: unknown, text: string) {
  const { title, row } = places[type]
  const name = kindName(type, kind)
  if (!name) return `请选择${row}`
  if (name === '指定格子' && !text) return '请选择指定格子'
  if (name !== '自定义') return
  if (!text.trim()) return `请输入${title}`
  if (text.length > longestName) return `${title}最多支持${longestName}个字`
}
