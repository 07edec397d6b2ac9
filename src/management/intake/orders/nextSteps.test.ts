import { expect, test } from 'vitest'
import { nextSteps, type CardShare, type Step } from './nextSteps'

test.each<[Partial<CardShare>, Step[]]>([
  [{ status: 2, collectType: '1' }, ['receive']],
  [{ status: '13', collectType: 1, warehouseType: 1 }, ['receive']],
  [{ status: 2, collectType: 1, warehouseType: '3' }, []],
  [{ status: 13, collectType: 2 }, []],
  [{ status: 14, collectType: 1, warehouseType: 3 }, ['missing', 'receive']],
  [{ status: 14, collectType: 2 }, ['missing']],
  [{ status: '6' }, ['revise']],
  [{ status: 15, collectType: 1 }, []],
  [{ status: null, collectType: 1 }, []],
])('%o offers %o', (share, steps) => {
  expect(nextSteps({ id: 'GX1', ...share })).toEqual(steps)
})
