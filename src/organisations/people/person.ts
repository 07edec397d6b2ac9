type Code = string | number | null

/** A member of an organisation, or somebody who has applied to it or to one of its pavilions. */
export interface Person {
  /** Of an application. */
  id?: Code
  userId?: Code
  organizeId?: string | null
  userName?: string | null
  userImage?: string | null
  shareBookNo?: Code
  remark?: string | null
  /** See `levels`. */
  userLevel?: Code
  /** The pavilions that the person manages: joined by commas as the server sends them, or split. */
  warehouseCodes?: string | string[] | null
  createTime?: string | null
  /** True on an application that may not be ticked. */
  select?: boolean | null
  /** The key of an application in a list that mixes organisations and pavilions. */
  auditKey?: string
}

/** The applications to one organisation or pavilion. */
export interface ApplyGroup<Row extends Person = Person> {
  organizeId?: string | null
  organizeName?: string | null
  userOrganizeJoinApplyList?: Row[] | null
  /** False: starts folded. */
  isOpen?: boolean
  auditGroupKey?: string
}

export const levels = { superAdmin: 1, admin: 2, member: 3 } as const

export const isSuperAdmin = (person?: Person | null) => Number(person?.userLevel) === levels.superAdmin
export const isPlainMember = (person?: Person | null) => Number(person?.userLevel) === levels.member

/** Of either rank. */
export const isAdmin = (person?: Person | null) =>
  isSuperAdmin(person) || Number(person?.userLevel) === levels.admin

/** What is decided of applications. */
export const verdicts = { pass: 1, reject: 2 } as const
export type Verdict = (typeof verdicts)[keyof typeof verdicts]

/** Takes people out of the list, once the server has agreed to what was sent for them; a new reading decides again. */
export type TakeOut = (keys: string[]) => void

/** This user's row. */
export const personIn = <Row extends Person>(people: readonly Row[], userId: Person['userId']) =>
  people.find((person) => String(person.userId) === String(userId))

export const areGone = (people: readonly Person[], userIds: readonly string[]) =>
  !userIds.some((userId) => personIn(people, userId))

/** "001, 002" as a list of codes, each once. */
export const splitCodes = (codes: Person['warehouseCodes']) => [
  ...new Set(String(codes ?? '').match(/[^,\s]+/g)),
]
