import { get, success } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { dealTypes, queryUnQualified } from '../unQualified'

/** How many books the user has donated, and the text that names where they went. */
export interface Donations {
  total: number
  donatedx: string
}

export const noDonations: Donations = { total: 0, donatedx: '' }

export const donatedHistory = () => queryUnQualified({ queryType: 'history', dealType: dealTypes.donate })

/** The user's donated copies; undefined when they could not be read. */
export const queryDonated = async () => rowsOf(await donatedHistory())

export async function queryDonations(): Promise<Donations> {
  const reply = await get<{ bookNum?: number | string | null; donateOrganizeNames?: string | null }>(
    '/client/unQualifiedController/donateOrganizeNames',
  )
  if (!success(reply)) return noDonations
  return { total: Number(reply.data?.bookNum) || 0, donatedx: String(reply.data?.donateOrganizeNames ?? '') }
}

export function donationText({ total, donatedx }: Donations) {
  const where = donatedx && `将知识传递到${donatedx}，`
  return `您已累计捐赠${total}本书，它们会承载您的爱心，${where}为更多孩子带来阅读的希望。`.replace(
    /[\r\n]/g,
    '',
  )
}
