import type { SweepLines } from '../../pages'

export default {
  'pagesPoints/pointsMall/mallDetails': (db) => ({ query: { id: db.products[0]!.id } }),
  'pagesPoints/pointsMall/applicableStores': (db) => ({ query: { productId: db.products[0]!.id } }),
} satisfies SweepLines
