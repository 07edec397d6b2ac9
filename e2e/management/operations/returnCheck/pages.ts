import type { SweepLines } from '../../../pages'
import { press } from '../../../steps'
import { asKeeper } from '../../keeper'
import { loanOf } from '../loans/keeperLoans'

export default {
  'pagesmanagement/returnBook/ReturnBookDetail': (db) =>
    asKeeper(db, { id: loanOf(db, '哈姆雷特').order.id }),
  'pagesmanagement/returnBook/ReturnBookMore': (db) =>
    asKeeper(db, { id: ['封神演义', '悲惨世界'].map((title) => loanOf(db, title).order.id).join(',') }),
  'pagesmanagement/returnBook/ReturnBookHeyan': (db) => ({
    ...asKeeper(db, { id: loanOf(db, '悲惨世界').order.id, xiabiao: 0, title: '警告' }),
    from: 'pagesmanagement/returnBook/ReturnBookDetail',
    async steps(phone) {
      await press(phone, '核验')
      await phone.screen.getByRole('radio', { name: '警告' }).first().tap()
    },
  }),
  'pagesmanagement/returnBook/ReturnBookMoreHeyan': (db) => {
    const { id: orderItemId, bookItemId, loanOrderId } = loanOf(db, '哈姆雷特').items[0]!
    return asKeeper(db, { title: '赔偿' }, { returnHeyanbook: { orderItemId, bookItemId, loanOrderId } })
  },
  'pagesmanagement/returnBook/ReturnBookHeyan2': (db) => asKeeper(db),
} satisfies SweepLines
