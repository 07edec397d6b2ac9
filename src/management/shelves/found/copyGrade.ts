import { sealedNew } from '@/foundation/records/fineness'
import { post } from '@/foundation/request'
import { finenessOf, finenessTypes, usedGrades, type Grade } from '../../intake/verify/grades'
import type { KeeperCopy } from '../keeperCopy'

/** A to C: worse books never come onto a shelf. */
export const shelfGrades = usedGrades.slice(0, 3)

export interface CopyGrade extends Grade {
  pageQuality: string | number
}

/** What the grade dialog starts from. Only a copy that is listed as new counts as sealed, whatever else its row says. */
export function gradeOfCopy(copy: KeeperCopy): CopyGrade {
  const graded = !!copy.secondHandFinenessType && !!copy.appearance
  const pageQuality = (graded ? copy.pageQuality : undefined) ?? 1
  if (Number(copy.secondHandFineness) === sealedNew)
    return { secondHandFinenessType: finenessTypes.sealed, appearance: '1', pageQuality }
  const own = graded && shelfGrades.some(({ appearance }) => appearance === String(copy.appearance))
  const appearance = String(own ? copy.appearance : copy.secondHandFineness)
  return { secondHandFinenessType: finenessTypes.used, appearance, pageQuality }
}

/** Gives a refusal back untoasted. */
export const saveGrade = (bookItemId: string, grade: CopyGrade) =>
  post(
    '/client/applet/bookItem/changeBookSecondHandFinenessByItem',
    { bookItemId, secondHandFineness: finenessOf(grade), ...grade },
    true,
  )
