import { titleOf } from '../../../../server/records/titles'
import type { SweepLines } from '../../../pages'
import { asKeeper } from '../../keeper'

const running = { warehouseCode: '006', inventoryId: 'PD3' }

export default {
  'pagesmanagement/inventory/inventoryRecord': (db) => asKeeper(db, { warehouseCode: '006' }),
  'pagesmanagement/inventory/inventoryReport': (db) =>
    asKeeper(db, { inventoryId: 'PD2', bookParams: JSON.stringify(db.inventoryRuns[1]!.report) }),
  'pagesmanagement/inventory/inventoryBook': (db) => asKeeper(db, running),
  'pagesmanagement/inventory/inventoryDetail': (db) => {
    const copy = db.copies.find(
      ({ warehouseId, secondHandFineness }) => warehouseId === '006' && secondHandFineness === 2,
    )!
    const { categoryName, author, smallImgId, rent, discount, defaultDiscount, secondPrice } = titleOf(
      db,
      copy.categoryId,
    )!
    const title = { categoryName, author, smallImgId, rent, discount, defaultDiscount, secondPrice }
    const bookParams = JSON.stringify({ ...copy, ...title, fromId: '10008', fromLatticeId: '1-1-1' })
    return asKeeper(db, {
      ...running,
      title: '006-4-1FL',
      latticeId: '006-4-1FL',
      shelfId: '006-4',
      bookParams,
    })
  },
} satisfies SweepLines
