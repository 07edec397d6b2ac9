import type { EmptyData } from '@/shell/components/emptyData'

// The orders of a list, by their `queryType`.

export const ownSorts = [
  { label: '最新', value: '' },
  { label: '点赞', value: '4' },
]

export const publicSorts = [
  { label: '发现', value: '1' },
  { label: '精选', value: '2' },
  { label: '最新', value: '' },
]

export const noNotes: EmptyData = { icon: 'note', text1: '还没有笔记，快来抢占沙发吧～', text2: '写笔记' }
