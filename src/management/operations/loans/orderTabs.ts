export type OrderAction = 'notArrived' | 'check' | 'shelve' | 'force' | 'call'

interface OrderTab {
  name: string
  filter: () => object
  /** Its rows come with their copies. */
  arrivals?: boolean
  /** What can be done with the ticked rows; the last is the main one. */
  actions?: OrderAction[]
}

export const toCheck = { statusArr: '26,7' }

/** The server takes this moment without leading zeros. */
export function bareMoment(date = new Date()) {
  const day = [date.getFullYear(), date.getMonth() + 1, date.getDate()].join('-')
  return `${day} ${[date.getHours(), date.getMinutes(), date.getSeconds()].join(':')}`
}

export const sides: { label: string; orderType: string; tabs: OrderTab[] }[] = [
  {
    label: '借阅中',
    orderType: '1',
    tabs: [
      { name: '全部', filter: () => ({ statusArr: '20,4,11' }) },
      { name: '待自取', filter: () => ({ status: '20' }) },
      { name: '借阅中', filter: () => ({ status: '4' }), actions: ['force', 'call'] },
      {
        name: '借阅逾期',
        filter: () => ({ status: '4', deadlineLessThan: bareMoment() }),
        actions: ['force', 'call'],
      },
      { name: '已取消', filter: () => ({ status: '11' }) },
    ],
  },
  {
    label: '还书中',
    orderType: '2',
    tabs: [
      { name: '全部', filter: () => ({ status: '' }) },
      { name: '待核验', filter: () => toCheck, arrivals: true, actions: ['notArrived', 'check'] },
      { name: '待补缴', filter: () => ({ statusArr: '17,18' }) },
      { name: '已结束', filter: () => ({ status: '13' }), actions: ['shelve'] },
      { name: '待赔偿', filter: () => ({ status: '10' }) },
    ],
  },
]
