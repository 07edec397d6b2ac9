import type { SweepLines } from '../../pages'

export default {
  'pageshome/pages/evaluation': { query: { id: '1', warehouseCode: '001', orderType: 'borrow' } },
  'pageshome/pages/evaluationDetails': { query: { warehouseCode: '001' } },
} satisfies SweepLines
