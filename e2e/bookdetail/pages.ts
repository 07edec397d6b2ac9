import type { SweepLines } from '../pages'

export default {
  'pageshome/pages/bookDetails': ({ titles }) => ({ query: { id: titles[0]!.id } }),
} satisfies SweepLines
