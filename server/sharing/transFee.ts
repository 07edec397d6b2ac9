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

get('/client/transFee/queryByAddress', ({ fields }) => ({
  transFee: transFeeFor(fields.startProvinceCode, fields.endProvinceCode, Number(fields.bookNum)),
}))
