import { numadd } from '@/foundation/money'
import type { Db } from '../framework/records'
import { get, paged } from '../framework/routes'
import type { OrderLoan } from '../records/loans'
import { usableCards } from '../records/vouchers'

/** The cards that a checkout can take. */
get('/client/card/query', ({ db, user, fields }) => paged(usableCards(db, user.userId), fields))

export function addToCard(db: Db, { id, amount }: OrderLoan['cardUses'][number]) {
  const card = db.cards.find((known) => known.id === id)!
  card.remaining = Number(numadd(card.remaining, amount))
  card.status = card.remaining === card.parValue ? 3 : card.remaining ? 4 : 5
}
