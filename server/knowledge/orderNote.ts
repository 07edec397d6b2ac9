import { noteTypes } from '@/knowledge/shared/noteTypes'
import { fileTypes, isFileFree } from '@/shell/cards/knowledgeCards'
import { orderNumber } from '../framework/ids'
import { records } from '../framework/records'
import { get, ownOrder, paged, post, refuse } from '../framework/routes'
import { timeText } from '../framework/time'
import { pay } from '../payment/pay'
import { addToBalance } from '../wallet/ledger'
import { readablePost } from './posts'

declare module '../framework/records' {
  interface Db {
    orderNotes: OrderNote[]
  }
}

/** The purchase of a note's paid attachment. */
export interface OrderNote {
  id: string
  userId: string
  noteId: string
  noteTitle: string
  amount: number
  orderTime: string
  paid: boolean
}

records('orderNotes', (db) => {
  // Two notes bring a file, one of them for money.
  const [first, second] = db.bookNotes.filter(({ noteType }) => noteType === noteTypes.reading)
  Object.assign(first!, {
    fileId: 'document-1',
    fileName: '读书笔记.pdf',
    paymentType: fileTypes.sold,
    downloadAmount: 2,
  })
  Object.assign(second!, { fileId: 'document-2', fileName: '摘抄.pdf' })
  return []
})

get('/client/orderNote/query', ({ db, user, fields: { noteId, ...fields } }) =>
  paged(
    db.orderNotes.filter(
      (order) => order.paid && order.userId === user.userId && (!noteId || order.noteId === noteId),
    ),
    fields,
  ),
)

post('/client/orderNote/add', (call) => {
  const {
    db,
    user: { userId },
    fields,
  } = call
  const note = readablePost(call, 'bookNotes', fields.id)
  if (!note.fileId) refuse('笔记资料不存在')
  if (isFileFree(note) || note.userId === userId) return { needPay: 'N' }
  const same = db.orderNotes.find((order) => order.userId === userId && order.noteId === note.id)
  if (same) return { needPay: same.paid ? 'N' : 'Y', orderId: same.id }
  const order = {
    id: orderNumber(),
    userId,
    noteId: note.id,
    noteTitle: note.title || `《${note.categoryName}》笔记`,
    amount: note.downloadAmount,
    orderTime: timeText(),
    paid: false,
  }
  db.orderNotes.push(order)
  return { needPay: 'Y', orderId: order.id }
})

post('/client/orderNote/payOrder', (call) => {
  const order = ownOrder(call.db.orderNotes, call)
  const about = { kind: 'note', orderId: order.id } as const
  return pay(call, {
    payMethod: call.fields.payMethod,
    amount: order.amount,
    subject: '笔记资料',
    about,
    isOpen: () => !order.paid,
    onPaid() {
      order.paid = true
      const note = call.db.bookNotes.find(({ id }) => id === order.noteId)
      if (note) addToBalance(call.db, note.userId, order.amount, about)
    },
  })
})
