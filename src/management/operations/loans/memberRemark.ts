import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { joiningRemark } from '@/organisations/shared/joinApplications'
import { pavilionContext } from '../../common/pavilionContext'

/**
 * What the pavilion's organisation has noted on a customer. It replaces the order's own remark, also when it is empty.
 * Undefined for somebody who is no member, and after a failure.
 */
export async function memberRemark(userId: string | null | undefined) {
  const { ownerId: organizeId } = pavilionContext()
  // A keeper who scans on the home tab may have chosen no pavilion yet.
  if (!organizeId) return
  const reply = await getData<Rows<{ remark?: string | null }>>('/client/applet/userOrganizeMember/query', {
    organizeId,
    userId,
  })
  const member = rowsOf(reply)?.[0]
  return member && joiningRemark(member.remark)
}
