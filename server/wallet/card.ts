import { cardMoves, paidByCard } from '@/wallet/cards/cardFinance'
import { cardStatus } from '@/wallet/shared/card'
import { less, sum } from '../framework/amounts'
import { orderNumber } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, paged, refuse, remove } from '../framework/routes'
import { daysFromNow, timeOf, timeText } from '../framework/time'
import type { User } from '../records/users'
import { newCard, usableCards, type Card } from '../records/vouchers'

declare module '../framework/records' {
  interface Db {
    /** Oldest first. */
    cardFinances: CardFinance[]
    /** Physical cards that nobody has bound yet. */
    cardCodes: { codeKey: string; parValue: number }[]
    /** Wrong codes in a row, by user and day. */
    wrongCardCodes: Map<string, number>
  }
}

/** The order that a card pays for. */
interface CardOrder {
  orderId: string
  /** See `paidByCard`. */
  orderType: 1 | 2 | 3
}

interface CardFinance extends CardOrder {
  id: string
  cardId: string
  /** See `cardMoves`. */
  type: 1 | 2
  date: string
  amount: number
}

records('cardFinances', (db, random) =>
  db.cards
    .filter(({ remaining, parValue }) => remaining < parValue)
    .flatMap(({ id: cardId, parValue, remaining }) => {
      const rows = [
        { orderType: paidByCard.newBook, type: cardMoves.spent, amount: 12, date: daysFromNow(-30) },
        { orderType: paidByCard.newBook, type: cardMoves.refunded, amount: 12, date: daysFromNow(-29) },
        {
          orderType: paidByCard.loan,
          type: cardMoves.spent,
          amount: less(parValue, remaining),
          date: daysFromNow(-12),
        },
      ] as const
      return rows.map((row) => ({ ...row, id: orderNumber(random), orderId: orderNumber(random), cardId }))
    }),
)
records('cardCodes', () => [{ codeKey: 'READ-2468-BOOK-1357', parValue: 100 }])
records('wrongCardCodes', () => new Map())

function statusOf({ remaining, parValue }: Card) {
  if (remaining === parValue) return cardStatus.unused
  return remaining ? cardStatus.partlyUsed : cardStatus.spent
}

/** A refund, or with an amount below 0 a payment. */
export function addToCard(db: Db, { id, amount }: { id: string; amount: number }, order: CardOrder) {
  const card = db.cards.find((known) => known.id === id)!
  card.remaining = sum([card.remaining, amount])
  if (card.status !== cardStatus.beingGiven) card.status = statusOf(card)
  db.cardFinances.push({
    ...order,
    type: amount < 0 ? cardMoves.spent : cardMoves.refunded,
    amount: Math.abs(amount),
    date: timeText(),
    id: orderNumber(),
    cardId: id,
  })
}

/** Takes an amount from the chosen cards, the first one until it is empty. */
export function spendCards(db: Db, { userId }: User, cardIds = '', amount: number, order: CardOrder) {
  let left = amount
  return usableCards(db, userId)
    .filter(({ id }) => cardIds.split(',').includes(id))
    .flatMap((card) => {
      const use = { id: card.id, amount: Math.min(card.remaining, left) }
      if (!use.amount) return []
      left = less(left, use.amount)
      addToCard(db, { ...use, amount: -use.amount }, order)
      return use
    })
}

/** The wallet's filter that lists a card: the expired ones stand among the spent. */
export function filterOf({ status, endTime }: Card) {
  if (status === cardStatus.beingGiven) return status
  return status === cardStatus.expired || timeOf(endTime) < Date.now() ? cardStatus.spent : status
}

/** With a `status` the wallet's list, else the cards that a checkout can take. */
get('/client/card/query', ({ db, user, fields }) => {
  if (!fields.status) return paged(usableCards(db, user.userId), fields)
  const cards = db.cards.filter(
    (card) => card.userId === user.userId && filterOf(card) === Number(fields.status),
  )
  return paged(cards.reverse(), fields)
})

/** Also for somebody who has given it away. */
get('/client/card/detail', ({ db, user: { userId }, fields }) => {
  const card = db.cards.find(({ id }) => id === fields.id)
  const gave = db.cardGives.some((gift) => gift.cardId === card?.id && gift.userId === userId)
  return card?.userId === userId || gave ? card : refuse('阅读卡不存在')
})

get('/client/cardFinance/query', ({ db, user, fields }) => {
  if (!db.cards.some(({ id, userId }) => id === fields.cardId && userId === user.userId))
    refuse('阅读卡不存在')
  return paged(db.cardFinances.filter(({ cardId }) => cardId === fields.cardId).reverse(), fields)
})

get('/client/card/bindingCard', ({ db, user: { userId }, fields }) => {
  const key = `${userId} ${timeText().slice(0, 10)}`
  const wrong = db.wrongCardCodes.get(key) ?? 0
  const code = db.cardCodes.find(({ codeKey }) => codeKey === fields.codeKey.toUpperCase())
  if (!code) db.wrongCardCodes.set(key, wrong + 1)
  if (db.wrongCardCodes.get(key)! >= 5) refuse('兑换功能已锁定', '116004')
  if (!code) refuse(`卡密错误，还可以输入${4 - wrong}次`, '116003')
  db.wrongCardCodes.delete(key)
  remove(db.cardCodes, code)
  db.cards.push(newCard({ userId, seriesName: '书香礼品卡', parValue: code.parValue }))
})
