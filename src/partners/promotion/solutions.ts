export interface Solution {
  title: string
  icon: string
  paragraph: string
  text_list: string[]
  /** Photos of sites, under the static base address. */
  examples: { path: string; caption: string }[]
}

const examples = (name: string, ...captions: string[]) =>
  captions.map((caption, index) => ({ path: `/marketingImg/${name}-${index + 1}.png`, caption }))

export const hardwareList = [
  ['智能书柜', 'i-tabler-server-2'],
  ['打签机', 'i-tabler-printer'],
  ['AI数字人', 'i-tabler-robot'],
  ['自助设备', 'i-tabler-device-desktop'],
  ['条码枪', 'i-tabler-barcode'],
  ['摄像头', 'i-tabler-device-cctv'],
] as const

export const jointlyAddContent: Solution[] = [
  {
    title: '社区书房',
    icon: 'i-tabler-building-community text-brand',
    paragraph:
      '依托Pagora平台，社区图书成为全流程管理的数字化资产；居民共享闲置图书、共建馆藏，配合智能书柜打造24小时智慧书吧，让居民享受便捷、低成本的阅读，助力全民阅读与社区文化建设。',
    text_list: [
      '图书全流程数字化管理',
      '共建共享丰富图书',
      '低成本低投入',
      '阅读更便捷更实惠',
      '打造身边的图书馆',
      '展现社区书香形象',
    ],
    examples: examples('bookcommunity', '邻里中心', '社区服务站', '小区共享书屋'),
  },
  {
    title: '职工书屋',
    icon: 'i-tabler-briefcase text-teal',
    paragraph:
      '依托Pagora平台，单位图书成为全流程管理的数字化资产，减少丢失与重复采购；职工用手机查书、自助借还，配合智能书柜打造24小时无人值守书吧，营造企业的阅读文化与书香形象。',
    text_list: [
      '图书资产化管理',
      '图书高效流转',
      '借阅全流程管理',
      '阅读数据统计',
      '有效防止丢书',
      '展现智慧书香形象',
    ],
    examples: examples('bookemployee', '企业阅览室', '园区书屋', '机关读书角', '工会书屋'),
  },
]

export const jointlyAddSwContent: Solution[] = [
  {
    title: '共享书店',
    icon: 'i-tabler-building-store text-price',
    paragraph:
      '借助Pagora平台与智能书柜，书店实现图书资产数字化与全流程管理，打通线上线下业务；顾客共享闲置图书，零成本丰富藏书、盘活存量，提升收益与客流；阅读地图为书店增加曝光，助力数字化转型。',
    text_list: [
      '图书全流程数字化管理',
      '共建共享丰富图书',
      '盘活存量图书',
      '增加到店人流',
      '以书为媒连接客户',
      '提升书店额外收益',
    ],
    examples: examples('bookstore', '城市书店', '独立书店', '亲子绘本馆'),
  },
  {
    title: '阅读空间',
    icon: 'i-tabler-coffee text-gold',
    paragraph:
      '借助Pagora平台与智能书柜，用户共享闲置图书，线上找书、到店取书；场所零成本拥有阅读场景，以书连接客户，增加客流与曝光，带动主营业务，助力全民阅读。',
    text_list: [
      '“0”成本建设书香',
      '共建共享丰富图书',
      '图书全流程数字化管理',
      '增加到店人数',
      '以书为媒连接客户',
      '提升主营业务收入',
    ],
    examples: examples('bookspace', '咖啡馆', '茶馆', '酒店大堂', '商场阅读角'),
  },
]
