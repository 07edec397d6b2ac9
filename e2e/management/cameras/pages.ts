import type { SweepLines } from '../../pages'
import { asKeeper } from '../keeper'

const camera = { deviceSerial: 'FA2046811' }

export default {
  'pagesmanagement/monitoring/monitoringList': (db) => asKeeper(db),
  'pagesmanagement/monitoring/monitoringCreate': (db) => asKeeper(db),
  'pagesmanagement/monitoring/monitoringNetwork': (db) =>
    asKeeper(db, { ...camera, verificationCode: 'ABCDEF' }),
  'pagesmanagement/monitoring/monitoringSetting': (db) => asKeeper(db, camera),
  'pagesmanagement/monitoring/monitoringDetails': (db) => asKeeper(db, camera),
} satisfies SweepLines
