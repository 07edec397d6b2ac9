export const shareTips = [
  '共享图书所有权仍归共享者所有;',
  '共享图书若被借阅则共享者将获得一定收益;',
  '共享图书需确保为正规渠道购买的正版图书;',
  '共享图书需符合“有价值，完整及较好品相”原则。',
]

type Step = [icon: string, name: string, text: string]

export interface Guide {
  title: string
  motto: string
  /** What follows the link to the pavilions. */
  advice?: string
  /** The steps of each way; a single way has no name. */
  ways: { name?: string; steps: Step[] }[]
  closing: { heading: string; text: string; leadsToTips?: boolean }
}

function handingIn(verb: string, earning: Step) {
  const order = (more: string): Step => ['i-tabler-edit', `提交${verb}单`, `填写图书本数，${more}。`]
  const check: Step = ['i-tabler-clipboard-check', '核验上架', '管理员逐本核验，合格图书上架，享豆随即到账。']
  const brought: Step[] = [
    order('选择“自送”和附近的书阁'),
    ['i-tabler-building-store', '送至书阁', '15天内把图书放到书阁的指定位置，拍照并点击“我已送达”。'],
  ]
  const sent: Step[] = [
    order('选择“快递”和上门取书地址'),
    ['i-tabler-truck-delivery', '快递上门', '把图书打包好，等待快递员上门取书、称重。'],
    ['i-tabler-wallet', '支付运费', '称重后前往「我的订单」支付运费，图书随即送往书阁。'],
  ]
  return {
    ways: [
      { name: '自送方式', steps: [...brought, check, earning] },
      { name: '快递方式', steps: [...sent, check, earning] },
    ],
    closing: {
      heading: `哪些图书不能${verb}？`,
      text: '盗版图书、教材教辅、工具书、过时期刊，以及破损脏污的图书。',
      leadsToTips: true,
    },
  }
}

const choosing: Step = ['i-tabler-search', '挑选图书', '搜索或浏览想读的书，加入书篮。']

export const guides: Record<'share' | 'zhuanmai' | 'borrow' | 'findbooks', Guide> = {
  share: {
    title: '共享图书指引',
    motto: '让闲置的好书\n遇见下一位读者',
    advice: '，如距离较近，可以选择自送方式送书；如果距离较远，可以选择快递方式送书。',
    ...handingIn('共享', ['i-tabler-coins', '获得收益', '图书仍归您所有，被借阅后您将获得收益。']),
  },
  zhuanmai: {
    title: '转卖图书指引',
    motto: '读完的好书\n交给书阁来转卖',
    ...handingIn('转卖', ['i-tabler-coins', '卖出入账', '图书卖出后，扣除管理费的收益计入您的余额。']),
  },
  borrow: {
    title: '借还书指引',
    motto: '线上选书\n就近取还',
    advice: '，如距离较近，可以选择自取方式取书；如果距离较远，可以选择快递方式取书。',
    ways: [
      {
        name: '自取方式',
        steps: [
          choosing,
          ['i-tabler-wallet', '提交借阅单', '选择自取的书阁和借阅时长，完成支付。'],
          ['i-tabler-building-store', '到书阁取书', '打开借阅单，点击“我要取书”，按指引取走图书。'],
          ['i-tabler-arrow-back-up', '到期前还书', '点击“我要还书”，把图书放回书阁的还书位置。'],
        ],
      },
      {
        name: '快递方式',
        steps: [
          choosing,
          ['i-tabler-wallet', '提交借阅单', '填写收货地址，选择借阅时长，完成支付。'],
          ['i-tabler-truck-delivery', '快递送书', '书阁配好书后寄出，可在借阅单中查看物流。'],
          ['i-tabler-arrow-back-up', '到期前还书', '点击“我要还书”，预约快递员上门取书。'],
        ],
      },
    ],
    closing: { heading: '还没读完？', text: '到期前可以在借阅单中续借。请爱护图书，逾期或损坏将产生费用。' },
  },
  findbooks: {
    title: '店内找书指引',
    motto: '记下格子号\n一眼找到那本书',
    ways: [
      {
        steps: [
          ['i-tabler-building-store', '确认书阁', '确认页面上的书阁就是您所在的书阁。'],
          ['i-tabler-search', '查找图书', '搜索书名、作者，或按分类浏览在架图书。'],
          ['i-tabler-layout-grid', '找到格子', '查看图书所在的格子，按书架上的编号找到它。'],
          ['i-tabler-scan', '扫码借阅', '核对书号，扫描图书上的二维码即可借阅或购买。'],
        ],
      },
    ],
    closing: {
      heading: '没有找到？',
      text: '图书可能正被其他读者翻阅，请看看相邻的格子，或联系书阁管理员。',
    },
  },
}
