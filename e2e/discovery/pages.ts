import type { SweepLines } from '../pages'

export default {
  'pageshome/pages/searchEntry': ({ titles }) => ({ query: { isbnCode: titles[0]!.isbnCode } }),
} satisfies SweepLines
