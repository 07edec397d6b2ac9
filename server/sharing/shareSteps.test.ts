import { afterAll, expect, test } from 'vitest'
import { daysFromNow } from '../framework/time'
import { createLocalServer } from '../index'
import { makeCopy, shareRow } from '../records/shares'
import { financeOf } from '../records/users'
import * as steps from './shareSteps'

const server = createLocalServer({ log: false })
const { db } = server
afterAll(() => server.close())

const given = { ownerId: 'U1003', warehouseId: '002', shareBookNo: 2 }

test('brought books end on the shelf, and the rejected one waits for its owner', () => {
  const share = steps.create(server, given)
  const { shareBean, donation } = financeOf(db, 'U1003')
  steps.dropOff(share, 'photo', '')
  expect(() => steps.cancel(share, '太晚了')).toThrow('当前订单不可取消')
  steps.receive(share)

  const copy = makeCopy(db, share, db.titles[0]!.id)
  const rejected = { id: 'UQ1', bookNum: 1, reasion: '5', dealType: 2, qualifiedImg: 'photo' }
  steps.commitCheck(share, { qualifieds: [copy], unqualified: [rejected] })
  steps.passAudit(db, share)
  expect(() => steps.passAudit(db, share)).toThrow()
  expect(financeOf(db, 'U1003')).toMatchObject({ shareBean: shareBean + 100, donation: donation + 1.2 })
  expect(db.unQualified.at(-1)).toMatchObject({ shareId: share.id, dealStatus: 3, proposalDealType: 2 })
  expect(db.copies).not.toContain(copy)

  steps.label(share)
  steps.shelve(db, share)
  expect(db.copies.at(-1)).toMatchObject({ id: copy.id, status: 1, latticeId: '002-1-1-1' })
  expect(shareRow(db, share)).toMatchObject({
    status: 9,
    bookCategoryNames: `${db.titles[0]!.categoryName},`,
  })
})

test('only books that were to be brought lapse', () => {
  const late = { ...given, createTime: daysFromNow(-16) }
  expect(steps.lapse(steps.create(server, late)).status).toBe(11)
  expect(steps.lapse(steps.create(server, { ...late, collectType: 2 })).status).toBe(2)
})
