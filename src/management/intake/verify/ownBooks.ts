import { parseRecord } from '@/foundation/format/json'
import type { Sparse } from '@/foundation/records/sparse'
import { postJson } from '@/foundation/request'
import { withPositions, type CheckChanges } from './checkRows'

/** The owner and the terms of books that arrive without a share order. */
export type OwnBookParams = Sparse<{
  nickName: string
  userImage: string
  /** The owner's public member number. */
  shareBookNo: string
  userId: string
  /** 1 the pavilion's organisation, 2 a user */
  createUserType: string
  shareBookFreeType: string
  secondHandBookType: string
  remark: string
  mobile: string
  warehouseCode: string
}>

/** Undefined for a text that is no record. */
export const readOwnBookParams = (text?: string) => parseRecord<OwnBookParams>(text)

/** Stores the rows as a share order; an empty `shareId` creates it. */
export function addCheckShare(
  shareId: string,
  params: OwnBookParams,
  changes: CheckChanges,
  labelled: boolean,
) {
  const { warehouseCode, createUserType, userId, shareBookFreeType, secondHandBookType, remark, mobile } =
    params
  return postJson<{ id?: string | null }>(
    labelled ? '/client/applet/bookShare/addCheckShareAutoPrintln' : '/client/applet/bookShare/addCheckShare',
    {
      shareId,
      shareBookNo: changes.qualifieds.length,
      ...withPositions(changes),
      deleteQualifiedItemsIds: changes.deleteQualifiedItemsIds,
      warehouseCode,
      createUserType,
      userId,
      shareBookFreeType,
      secondHandBookType,
      remark,
      mobile,
    },
  )
}
