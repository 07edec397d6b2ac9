import { bare, bytes, get, type Answer } from '../framework/routes'

type Article = [title: string, ...paragraphs: string[]]

const guides: Article[] = [
  ['如何借书', '在首页或书城找到想读的书，放入书篮并结算。', '按借阅单上的指引到书阁取书，或等待快递送达。'],
  ['如何还书与续借', '打开借阅单，选择还书，把书放回书阁或寄回。', '还没读完时，可以在到期前续借。'],
  ['如何共享图书', '在首页点击“共享”，把书送到书阁。', '图书核验上架后，每次被借阅您都会获得收益。'],
  [
    '押金与余额',
    '借阅时支付的押金，还书核验通过后按原支付方式自动退回。',
    '在押金页面另外交的押金，未冻结时可以随时申请退还。',
  ],
  ['享豆和积分', '共享图书可以获得享豆，100 享豆抵 1 元。', '完成任务可以获得积分，在积分商城兑换好物。'],
]

const articles: Record<string, Article> = {
  ...Object.fromEntries(guides.map((guide, index) => [`help-${index + 1}`, guide])),
  reward: [
    '反馈有奖',
    '反馈的问题经平台核实有效后，阅读券会发放到您的卡券。',
    '同一问题只奖励最先反馈的读者。',
  ],
  printer: ['标签打印机', '请选购支持蓝牙连接的标签打印机，用于打印书号标签。'],
  service: ['Pagora客服', '请在微信中联系Pagora客服，或返回应用拨打客服电话。'],
}

for (const [name, [title, ...paragraphs]] of Object.entries(articles)) {
  const page = `<!doctype html><html lang="zh-CN"><meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title><link rel="stylesheet" href="/clause/document.css">
<h1>${title}</h1>${paragraphs.map((text) => `<p>${text}</p>`).join('')}</html>`
  get(`/clause/${name}.html`, () => bytes(page, 'text/html; charset=utf-8'))
}

// The addresses are absolute, so they need the host under which this server was reached.
get('/client/helloguide/queryWithOutPage', (): Answer => (request, response) => {
  const data = guides.map(([name], index) => ({
    name,
    url: `http://${request.headers.host}/clause/help-${index + 1}.html`,
  }))
  bare({ resultCode: '000000', resultDes: '操作成功', data })(request, response)
})
