export const mission =
  'Pagora致力于建设数字化的阅读空间，推动全民阅读。我们相信，一本好书不该停在一个人的书架上：通过共享阅读，把人、书与空间连接起来，让闲置的图书重新流动，让社区、企业和书店都拥有身边的图书馆；再用丰富多样的阅读活动，让爱书的人彼此相遇，让阅读成为每个人的日常。'

let lastPhoto = 0
const photos = (...captions: string[]) =>
  captions.map((text) => ({ text, url: `/marketingImg/example-image-${++lastPhoto}.png` }))

/** The kinds of reading space, each with photos of sites; these lie under the static base in this order. */
export const solutions = [
  {
    name: '社区书房',
    lines: ['居民共享共建', '打造身边的图书馆'],
    look: 'i-tabler-building-community text-brand',
    sites: photos('邻里中心', '社区服务站', '小区共享书屋', '街道文化站'),
  },
  {
    name: '职工书屋',
    lines: ['借还书全流程', '让图书高效转起来'],
    look: 'i-tabler-briefcase text-teal',
    sites: photos('企业阅览室', '园区书屋', '机关读书角', '工会书屋'),
  },
  {
    name: '共享书店',
    lines: ['数智共享赋能', '助力书店焕发新生'],
    look: 'i-tabler-building-store text-price',
    sites: photos('城市书店', '独立书店', '亲子绘本馆'),
  },
  {
    name: '阅读空间',
    lines: ['低成本建书香', '以书为媒连接客户'],
    look: 'i-tabler-coffee text-gold',
    sites: photos('咖啡馆', '茶馆', '酒店大堂', '商场阅读角'),
  },
]

export const readingEvents = [
  ['社区书房', '邻里共读会'],
  ['职工书屋', '职工读书月'],
  ['共享书店', '旧书漂流市集'],
  ['阅读空间', '亲子故事会'],
].map(([text, desc], index) => ({ text, desc, url: `/marketingImg/read-active-${index + 1}.png` }))
