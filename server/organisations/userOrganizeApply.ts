import { verdicts } from '@/organisations/people/person'
import { isInReview, membershipStatus } from '@/organisations/shared/membershipStatus'
import type { Db } from '../framework/records'
import { get, paged, post, refuse } from '../framework/routes'
import { administered, admit, managedBy, personOf } from './members'

export const waitingAt = (db: Db, organizeId: string) =>
  db.organizeApplies
    .filter((row) => row.organizeId === organizeId && isInReview(row))
    .map(({ status: _status, ...row }) => ({ ...row, ...personOf(db, row.userId) }))

get('/client/userOrganizeApply/query', ({ db, user, fields }) => {
  administered(db, user, fields.organizeId)
  return paged(waitingAt(db, fields.organizeId), fields)
})

for (const side of ['/client', '/client/applet']) {
  get(`${side}/userOrganize/queryUserJoinApplyList`, ({ db, user }) =>
    managedBy(db, user).map(({ id, organizeName }) => ({
      organizeId: id,
      organizeName,
      userOrganizeJoinApplyList: waitingAt(db, id),
    })),
  )

  post(`${side}/userOrganizeApply/verify`, ({ db, user, fields: { ids, verify } }) => {
    const passes = Number(verify) === verdicts.pass
    if (!passes && Number(verify) !== verdicts.reject) refuse('请选择审核结果')
    const rows = ids.split(',').map((id) => {
      const row = db.organizeApplies.find((one) => one.id === id && isInReview(one))
      if (!row) refuse('申请不存在或已处理')
      administered(db, user, row.organizeId)
      return row
    })
    for (const row of rows) {
      if (passes) admit(db, row.userId, row.organizeId, row.remark)
      else row.status = membershipStatus.rejected
    }
  })
}
