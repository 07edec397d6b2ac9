/** The filters of the wallet's cards. A card's page learns the filter's index as `finishedStatus`. */
export const cardFilter = { unused: 0, partly: 1, gifts: 2, over: 3 } as const

export const readcardlist = [
  { name: '未使用', status: '3' },
  { name: '部分使用', status: '4' },
  { name: '赠送' },
  { name: '不可用', status: '5' },
]
