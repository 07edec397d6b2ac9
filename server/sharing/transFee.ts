import { get, refuse } from '../framework/routes'

/** Parcels start here while no region is chosen. */
const homeProvince = '37'

function ruleFor(start: string, end: string) {
  if (!end) refuse('请选择省份')
  return (start || homeProvince).slice(0, 2) === end.slice(0, 2)
    ? { baseTransNum: 3, baseTransFee: 8, addTransNum: 2, addTransFee: 2 }
    : { baseTransNum: 3, baseTransFee: 12, addTransNum: 2, addTransFee: 4 }
}

/** The freight of so many volumes between two provinces. */
export function transFeeFor(start: string, end: string, bookNum: number) {
  const { baseTransNum, baseTransFee, addTransNum, addTransFee } = ruleFor(start, end)
  return baseTransFee + Math.ceil(Math.max(0, bookNum - baseTransNum) / addTransNum) * addTransFee
}

get('/client/transFee/queryTransFeeRule', ({ fields }) =>
  ruleFor(fields.startProvinceCode, fields.endProvinceCode),
)

/** How many volumes one unit of `bookNum` counts as: `numType` 3 is a kilogram, 4 a yuan of list price. */
const volumesPer: Record<string, number> = { 3: 2, 4: 1 / 40 }

export const parcelFee = (start: string, end: string, bookNum: number, numType: string | number) =>
  transFeeFor(start, end, bookNum * (volumesPer[numType] ?? 1))

get('/client/transFee/queryByAddress', ({ fields }) => ({
  transFee: parcelFee(
    fields.startProvinceCode,
    fields.endProvinceCode,
    Number(fields.bookNum),
    fields.numType,
  ),
}))
