import type { Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { candidateSearch, changeTo } from '../../people/admins/assignment'
import { isAdmin, isPlainMember, personIn, splitCodes, type Person } from '../../people/person'
import { request } from '../organizeAdminClient'

/** These people, each once, with their level and the pavilions that they look after. */
export async function queryAssignments(organizeId: string, userIds: string) {
  const path = '/applet/userOrganizeMember/queryUserOrganizeWarehouseNum'
  const rows = rowsIn(await request<Rows<Person> | Person[]>(path, { userIds, organizeId }))
  return rows.filter((row) => personIn(rows, row.userId) === row)
}

/** Pavilions that the organisation no longer owns are neither shown nor touched. */
export const codesAmong = (offered: string[], person: Person) =>
  splitCodes(person.warehouseCodes).filter((code) => offered.includes(code))

/** What gives everybody exactly the chosen pavilions. A plain member is sent in any case, which appoints them. */
export function assignmentChanges(people: Person[], offered: string[], chosen: string[]) {
  return people.flatMap((person) => {
    const change = changeTo(chosen, { ...person, warehouseCodes: codesAmong(offered, person) })
    return change.addWarehouseCode || change.deleteWarehouseCode || isPlainMember(person) ? change : []
  })
}

export function hasExactly(person: Person, offered: string[], chosen: string[]) {
  const current = codesAmong(offered, person)
  return current.length === chosen.length && chosen.every((code) => current.includes(code))
}

export async function addAdmin(organizeId: string, changes: Pick<Person, 'userId'>[]) {
  const records = changes.map((change) => ({ ...change, organizeId }))
  await request('/applet/userOrganizeMember/addAdmin', records, 'POST')
  candidateSearch.appointed?.(changes)
}

/** The server may accept a change without making it: reads the people again and tells whether all are as meant. */
export async function areAdministrators(
  organizeId: string,
  people: Person[],
  also: (person: Person) => boolean = () => true,
) {
  const stored = await queryAssignments(organizeId, people.map(({ userId }) => userId).join(','))
  return people.every(({ userId }) => {
    const person = personIn(stored, userId)
    return person && isAdmin(person) && also(person)
  })
}
