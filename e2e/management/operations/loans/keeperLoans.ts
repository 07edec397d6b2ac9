import type { LocalServer } from '../../../../server/index'
import { addressOf, type QueryInput, type RoutePath } from '../../../../src/runtime/routeTable'
import type { Phone, TestServer } from '../../../fixtures'
import { asKeeper } from '../../keeper'

/** The loan of a title at the first pavilion, with its items. */
export function loanOf(db: LocalServer['db'], title: string) {
  const { loanOrderId } = db.loanOrderItems.find(({ categoryName }) => categoryName === title)!
  const order = db.orderLoans.find(({ id }) => id === loanOrderId)!
  return { order, items: db.loanOrderItems.filter((item) => item.loanOrderId === loanOrderId) }
}

export function open(app: Phone, { db }: TestServer, route: RoutePath, given: QueryInput = {}) {
  const { query, ...keeper } = asKeeper(db, given, { name: '陈店长' })
  return app.open(addressOf(route, query), keeper)
}
