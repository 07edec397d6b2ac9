import { expect, it } from 'vitest'
import { dueFirst } from './runningLoan'

it('puts an overdue loan before newer ones, and those without a deadline last, as they came', () => {
  const loans = [
    { id: 'to take', status: 20, deadline: '2020-01-01 10:00:00' },
    { id: 'sent', status: 3, deadline: null },
    { id: 'new', status: 4, deadline: '2099-02-01 10:00:00' },
    { id: 'due', status: 4, deadline: '2099-01-09 10:00:00' },
    { id: 'late', status: 4, deadline: '2024-01-01 10:00:00' },
  ]
  expect(dueFirst(loans).map(({ id }) => id)).toEqual(['late', 'due', 'new', 'to take', 'sent'])
})
