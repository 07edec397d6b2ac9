import { records } from '../framework/records'
import { post } from '../framework/routes'
import { timeText } from '../framework/time'

declare module '../framework/records' {
  interface Db {
    pavilionVisits: { userId: string; warehouseCode: string; time: string }[]
  }
}

records('pavilionVisits', () => [])

post('/client/bookWarehouseLog/add', ({ db, user, fields: { warehouseCode } }) => {
  db.pavilionVisits.push({ userId: user.userId, warehouseCode, time: timeText() })
})
