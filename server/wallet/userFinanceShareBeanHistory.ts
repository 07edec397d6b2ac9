import { within } from '../framework/filters'
import { get, paged, type Call } from '../framework/routes'
import { inPeriod } from './account'
import { beanTypes } from './ledger'

const movementsOf = ({ db, user }: Call) => db.beanMovements.filter(({ userId }) => userId === user.userId)

get('/client/userFinanceShareBeanHistory/query', (call) => {
  const { type, dates, amounts } = call.fields
  const [start = '', end = ''] = dates.split('_')
  const [low, high] = amounts.split('_')
  const rows = movementsOf(call).filter(
    (row) =>
      (!type || row.type === Number(type)) &&
      (!dates || (row.date >= start && row.date <= end)) &&
      within(row.amount, low, high),
  )
  return paged(rows.reverse(), call.fields)
})

get('/client/userFinanceShareBeanHistory/queryLastMonthIncome', (call) =>
  movementsOf(call)
    .filter(({ type, date }) => type === beanTypes.received && inPeriod(date, { dateType: 'benyue' }))
    .reduce((total, { amount }) => total + amount, 0),
)
