import { getStorage } from '@/phone/storage'
import type { City } from '../place/region'
import { getData, success, type Reply } from './index'
import { store, type FinenessDiscount } from '../store'

/** Values that the server sets for the whole service, each as text under its name. */
export type Parameters = Record<string, string>

const path = '/client/parameter/query'
const rentDiscount = 'brOrderMonthDayRentDiscount'
const finenessDiscount = 'shbBookCategoryFinenessDisCount'

/** Many pages ask for the same values as they open; one answer serves them for a while. */
const lifetime = 60_000
const answers = new Map<string, { until: number; reply: Promise<Reply<Parameters> | undefined> }>()

/** Asks for parameters by name, several joined by commas. Resolves with the reply of a success. */
export function canshu(paras: string): Promise<Reply<Parameters> | undefined> {
  const key = [paras, getStorage<City>('cityName')?.id, getStorage('organizeId')].join('|')
  const known = answers.get(key)
  if (known && known.until > Date.now()) return known.reply
  const reply = getData<Parameters>(path, { paras })
  answers.set(key, { until: Date.now() + lifetime, reply })
  void reply.then((answer) => !success(answer) && answers.delete(key))
  return reply
}

/** The values of the named parameters. The member rent discount alone goes to the store instead. */
export async function getQueryDiscount(paras: string): Promise<Parameters | undefined> {
  const values = (await canshu(paras))?.data
  if (paras !== rentDiscount) return values
  const discount = Number(values?.[rentDiscount])
  if (discount > 0 && discount < 1) store.setValue(rentDiscount, discount)
}

/** Refreshes the table that says what a used copy costs in each condition. */
export async function zhekou() {
  const reply = await canshu(finenessDiscount)
  if (reply?.resultDes !== '操作成功') return
  const table = readTable(reply.data[finenessDiscount])
  if (table) store.setValue('zhekouvalue', table)
}

function readTable(text = ''): FinenessDiscount[] | undefined {
  try {
    const table: unknown = JSON.parse(text)
    return Array.isArray(table) ? table : undefined
  } catch {
    return undefined
  }
}

/** All parameters, asked once a run. */
export async function allParameters(): Promise<Parameters> {
  if (!store.my.parameter.has) {
    const reply = await getData<Parameters>(path)
    if (success(reply)) store.SET_SHARE_PARAMETER({ has: true, data: reply.data as Parameters })
  }
  return store.my.parameter.data
}
