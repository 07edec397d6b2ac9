import type { SweepLines } from '../../pages'

const photo = '/sso/image/download?imageId=scene-1'

export default {
  'pagesshare/pages/shareAd': { storage: { agreementDialogChecked: true } },
  'pagesshare/pages/shareWarehouse': { query: { shareBook: 1, usergHouseIndex: '001', chooseIndex: 0 } },
  'pagesshare/pages/shareWarehouseMore': { query: { shareBook: 1 } },
  'pagesshare/pages/warehouse': { query: { type: 'shugeMore' } },
  'pagesshare/pages/photoResult': { storage: { selfhelprule: 1 } },
  'pagesshare/pages/shareConfirm': (db) => ({
    storage: {
      num: 20,
      nphotopai: [photo],
      resellSwitch: true,
      warseAddress: { ...db.pavilions[5]!, mobile: '13800000001' },
    },
  }),
  'pagesshare/pages/shareSubmit': (db) => ({ storage: { warseAddress: db.pavilions[0] } }),
  'pagesshare/pages/paySuccessShare': { query: { payStatus: 1 } },
  'pagesshare/pages/photoResultProcess': { query: { from: 'borrow', btn: 1 } },
} satisfies SweepLines
