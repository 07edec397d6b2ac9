import {
  fetchTypes,
  inService,
  isBookshop,
  isMembersOnly,
  labelPrinting,
  ownerTypes,
  preferredBooks,
  warehouseClasses,
  warehouseTypes,
  type BookWarehouse,
} from '@/foundation/records/bookWarehouse'
import { privacyStatus } from '@/shell/cards/knowledgeCards'
import { places } from '@/shell/pavilions/returnPlace'
import { no, yes } from '../framework/codes'
import { records, type Db } from '../framework/records'

declare module '../framework/records' {
  interface Db {
    pavilions: BookWarehouse[]
  }
}

type Given = Partial<BookWarehouse> &
  Pick<BookWarehouse, 'warehouse' | 'address'> & { at: [number, number]; county?: string }

const pavilions: Given[] = [
  {
    warehouse: '泉城路书阁',
    address: '泉城路188号',
    at: [36.6659, 117.0246],
    scheduleLatticeCode: '001-4-1FL',
    smartCabinetType: yes,
    returnPositionType: places.whereTheyStood,
  },
  {
    warehouse: '大明湖社区书阁',
    ownerId: 'O001',
    address: '明湖路271号',
    at: [36.6778, 117.0232],
    warehouseType: warehouseTypes.publicToo,
    workTime: '08:30-20:00',
  },
  {
    warehouse: '山师东路书阁',
    ownerId: 'O001',
    address: '山师东路26号',
    shareBookSubsidyAmount: 2,
    at: [36.6532, 117.0421],
    workTime: '10:00-22:00',
    orderFetchType: fetchTypes.byScan,
    returnOrderFetchType: fetchTypes.byScan,
  },
  {
    warehouse: '趵突泉儿童书阁',
    address: '趵突泉南路1号',
    at: [36.6594, 117.0151],
    warehouseClassType: warehouseClasses.forChildren,
    adviseReceivedBookClassification: preferredBooks.forChildren,
    workTime: '09:00-18:00（周一休息）',
  },
  {
    warehouse: '经七路老洋房书阁',
    county: '市中区',
    address: '经七路纬一路口168号',
    at: [36.6519, 116.9968],
    workTime: '10:00-21:30',
    orderFetchType: fetchTypes.byEye,
    returnOrderFetchType: fetchTypes.byEye,
    borrowPositionType: places.named,
    borrowBookPosition: '一楼咖啡吧台',
    returnPositionType: places.named,
    returnPositionLattice: '一楼咖啡吧台',
    shareBookPositionType: places.named,
    shareBookPosition: '一楼咖啡吧台',
    shareBookPositionImage: '',
  },
  {
    warehouse: '洪楼广场书阁',
    ownerId: 'O001',
    county: '历城区',
    address: '洪家楼南路9号',
    at: [36.6853, 117.0663],
    warehouseType: warehouseTypes.withDispatchFee,
    smartCabinetType: yes,
    workTime: '全天开放',
    sharePrintlnType: labelPrinting.afterAudit,
    showLatticeType: yes,
    returnPositionType: places.whereTheyStood,
    shareBookPositionType: places.lattice,
    shareBookPosition: '006-3-1FL,006-3-1FR',
    shareBookPositionImage: '',
  },
  {
    warehouse: '奥体中心书阁',
    address: '经十路8888号',
    at: [36.6566, 117.1226],
    workTime: '09:00-21:00',
    shareBookFreeType: no,
  },
  {
    warehouse: '齐鲁软件园书阁',
    address: '舜华路1号齐鲁软件园创业广场B座',
    at: [36.6672, 117.1338],
    warehouseType: warehouseTypes.membersOnly,
    workTime: '工作日 08:30-18:30',
    privacyStatus: privacyStatus.private,
  },
  {
    warehouse: '槐荫亲子书阁',
    county: '槐荫区',
    address: '经十路与腊山河东路路口北侧12号楼',
    at: [36.6546, 116.9015],
    warehouseClassType: warehouseClasses.forChildren,
    warehouseType: warehouseTypes.publicToo,
    orderFetchType: fetchTypes.byScan,
    workTime: '09:30-20:30',
  },
  {
    warehouse: '北园大街书阁',
    county: '天桥区',
    address: '北园大街548号',
    at: [36.6862, 116.9935],
    scheduleLatticeCode: '010-4-1-1',
    // Takes no shared books.
    shareVerifyType: 0,
    workTime: '08:00-19:00',
  },
  {
    warehouse: '山大南路读书会',
    county: '历城区',
    address: '山大南路27号知新楼2层',
    at: [36.6762, 117.0577],
    warehouseType: warehouseTypes.membersOnly,
    smartCabinetType: yes,
    orderFetchType: fetchTypes.byScan,
    workTime: '07:30-22:00',
    returnPositionType: places.whereTheyStood,
  },
  {
    warehouse: '明水古城书阁',
    county: '章丘区',
    address: '汇泉路66号',
    at: [36.7121, 117.5346],
    workTime: '09:00-17:30',
  },
  {
    warehouse: '阿木的书房',
    address: '历山路甲5号楼3单元',
    at: [36.6647, 117.0371],
    warehouseType: warehouseTypes.bookshop,
    ownerType: ownerTypes.user,
    ownerId: 'U1002',
    workTime: '周末 14:00-20:00',
  },
]

records('pavilions', (db) =>
  pavilions.map(({ at: [latitude, longitude], county = '历下区', ...given }, index): BookWarehouse => {
    const warehouseCode = String(index + 1).padStart(3, '0')
    const district = db.regions.find(({ city, name }) => city === '济南市' && name === county)!
    const countyCode = district.id
    return {
      warehouseCode,
      warehouseType: warehouseTypes.public,
      warehouseClassType: warehouseClasses.general,
      status: inService,
      ownerType: ownerTypes.organisation,
      ownerId: `O${warehouseCode}`,
      openCityId: countyCode,
      province: district.province,
      city: district.city,
      county,
      provinceCode: countyCode.slice(0, 2),
      cityCode: countyCode.slice(0, 4),
      countyCode,
      latitude,
      longitude,
      addressFullName: given.address,
      workTime: '09:00-21:00',
      contactNumber: `0531-8600${warehouseCode.padStart(4, '1')}`,
      backImage: [1, 2, 3].map((photo) => `pavilion-${warehouseCode}-${photo}`).join(','),
      smartCabinetType: no,
      orderFetchType: fetchTypes.notAtAll,
      returnOrderFetchType: fetchTypes.notAtAll,
      borrowPositionType: places.lattice,
      borrowBookPosition: '',
      borrowPositionImage: '',
      returnPositionType: places.basket,
      returnPositionLattice: '',
      returnPositionImage: `pavilion-${warehouseCode}-return`,
      shareVerifyType: 1,
      shareBookPositionType: places.basket,
      shareBookPosition: '',
      shareBookPositionImage: `pavilion-${warehouseCode}-return`,
      shareBookSubsidyAmount: 1,
      shareBookFreeType: yes,
      sharePrintlnType: labelPrinting.whileEntering,
      adviseReceivedBookClassification: preferredBooks.all,
      latticeName: 'Pagora',
      bookFreeLatticeName: '',
      showLatticeType: no,
      privacyStatus: privacyStatus.public,
      findBookRegisterType: no,
      allowOthersContactActivityType: yes,
      creditFreeDepositType: yes,
      ...given,
    }
  }),
)

/** Neither an organisation's own nor a personal bookshop. */
export const isOpenToAll = (pavilion: BookWarehouse) => !isMembersOnly(pavilion) && !isBookshop(pavilion)

export function pavilionOf(db: Db, warehouseCode: string) {
  return db.pavilions.find((pavilion) => pavilion.warehouseCode === warehouseCode)
}
