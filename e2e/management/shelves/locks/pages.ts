import type { SweepLines } from '../../../pages'
import { asKeeper } from '../../keeper'

export default {
  'pagesmanagement/smartLock/lockList': (db) => asKeeper(db),
  'pagesmanagement/smartLock/lockAdd': (db) => asKeeper(db, { id: 'lock-001-3-1', workType: '1' }),
  'pagesmanagement/smartLock/lockDetail': (db) => asKeeper(db, { id: 'lock-001-3-1' }),
  'pagesmanagement/smartLock/deviceBinding': (db) => asKeeper(db),
  'pagesmanagement/smartLock/installDraw': (db) => {
    const keys = db.smartLocks.map(({ id, serialNumber }) => ({ smartLockId: id, serialNumber }))
    return asKeeper(db, {}, { smartKeys: JSON.stringify(keys) })
  },
  'pagesmanagement/pages/openManagement': (db) => asKeeper(db),
} satisfies SweepLines
