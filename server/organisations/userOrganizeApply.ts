import type { Db } from '../framework/records'
import { get, paged, post, refuse } from '../framework/routes'
import { administered, admit, managedBy, personOf } from './members'

export const waitingAt = (db: Db, organizeId: string) =>
  db.organizeApplies
    .filter((row) => row.organizeId === organizeId && row.status === 1)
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
    if (verify !== '1' && verify !== '2') refuse('请选择审核结果')
    const rows = ids.split(',').map((id) => {
      const row = db.organizeApplies.find((one) => one.id === id && one.status === 1)
      if (!row) refuse('申请不存在或已处理')
      administered(db, user, row.organizeId)
      return row
    })
    for (const row of rows) {
      if (verify === '1') admit(db, row.userId, row.organizeId, row.remark)
      else row.status = 3
    }
  })
}
