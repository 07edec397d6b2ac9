import { splitCodes, type Person } from '../person'

/** The pavilions given to one person and taken away, each as codes joined by commas. */
export interface Change {
  userId: Person['userId']
  addWarehouseCode: string
  deleteWarehouseCode: string
}

/** A person whose pavilions are being set: those to manage, and those taken away and not given back. */
type Assignee = Person & { warehouseCodes: string[]; taken: string[] }

export const assigneeOf = (person: Person): Assignee => ({
  ...person,
  warehouseCodes: splitCodes(person.warehouseCodes),
  taken: [],
})

const without = (codes: string[], others: string[]) =>
  [...new Set(codes)].filter((code) => !others.includes(code))

/** What has to change for a person to manage exactly the chosen pavilions. */
export function changeTo(chosen: string[], { userId, warehouseCodes }: Person): Change {
  const held = splitCodes(warehouseCodes)
  return {
    userId,
    addWarehouseCode: without(chosen, held).join(','),
    deleteWarehouseCode: without(held, chosen).join(','),
  }
}

export function applyChange(person: Assignee, change: Change): Assignee {
  const [add, del] = [splitCodes(change.addWarehouseCode), splitCodes(change.deleteWarehouseCode)]
  return {
    ...person,
    warehouseCodes: without([...person.warehouseCodes, ...add], del),
    taken: without([...person.taken, ...del], add),
  }
}

/** What is saved: `addWarehouseCode` holds the whole set, not only what is new. */
export const pendingChange = ({ userId, warehouseCodes, taken }: Assignee): Change => ({
  userId,
  addWarehouseCode: warehouseCodes.join(','),
  deleteWarehouseCode: taken.join(','),
})

/** How the pavilion chooser reports to the assignment screen below it. */
export const assignmentScreen: { resetWarehouseAttribution?: (changes: Change[]) => void } = {}

/** How both assignment screens tell the candidate search below them who has become an administrator. */
export const candidateSearch: { appointed?: (people: Pick<Person, 'userId'>[]) => void } = {}
