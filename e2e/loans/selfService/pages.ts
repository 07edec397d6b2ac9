import type { SweepLines } from '../../pages'

export default {
  'pagesmy/pages/deposit/selfhelp': { query: { scene: '008' } },
  'pageshome/pages/selfhelpguide': { query: { title: 2, warehouseCode: '001' } },
} satisfies SweepLines
