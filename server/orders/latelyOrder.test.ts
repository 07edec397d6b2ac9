import { expect, it } from 'vitest'
import { handlerOf, type Call } from '../framework/routes'
import { createLocalServer } from '../index'

it('shows late books on the me tab before newer orders', () => {
  const { db } = createLocalServer({ log: false })
  const [user] = db.users
  const [late, due] = db.orderLoans.filter(({ userId }) => userId === user!.userId).slice(-2)
  Object.assign(late!, { status: 4, deadline: '2024-01-01 10:00:00', orderTime: '2023-01-01 10:00:00' })
  Object.assign(due!, { status: 4, deadline: '2024-01-02 10:00:00', orderTime: '2023-02-01 10:00:00' })
  const idsOf = (queryType: string) => {
    const call = { db, user, fields: { queryType } } as unknown as Call
    return (handlerOf('GET', '/client/order/queryLatelyOrder')!(call) as { id: string }[]).map(({ id }) => id)
  }
  expect(idsOf('2')).toEqual([late!.id, due!.id])
  expect(idsOf('1').indexOf(late!.id)).toBeGreaterThan(2)
})
