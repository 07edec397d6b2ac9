import type { BookWarehouse } from '@/foundation/records/bookWarehouse'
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
    smartCabinetType: 1,
    returnPositionType: 4,
  },
  {
    warehouse: '大明湖社区书阁',
    ownerId: 'O001',
    address: '明湖路271号',
    at: [36.6778, 117.0232],
    warehouseType: 2,
    workTime: '08:30-20:00',
  },
  {
    warehouse: '山师东路书阁',
    ownerId: 'O001',
    address: '山师东路26号',
    shareBookSubsidyAmount: 2,
    at: [36.6532, 117.0421],
    workTime: '10:00-22:00',
    orderFetchType: 2,
    returnOrderFetchType: 2,
  },
  {
    warehouse: '趵突泉儿童书阁',
    address: '趵突泉南路1号',
    at: [36.6594, 117.0151],
    warehouseClassType: 2,
    adviseReceivedBookClassification: 3,
    workTime: '09:00-18:00（周一休息）',
  },
  {
    warehouse: '经七路老洋房书阁',
    county: '市中区',
    address: '经七路纬一路口168号',
    at: [36.6519, 116.9968],
    workTime: '10:00-21:30',
    orderFetchType: 3,
    returnOrderFetchType: 3,
    borrowPositionType: 2,
    borrowBookPosition: '一楼咖啡吧台',
    returnPositionType: 2,
    returnPositionLattice: '一楼咖啡吧台',
    shareBookPositionType: 2,
    shareBookPosition: '一楼咖啡吧台',
    shareBookPositionImage: '',
  },
  {
    warehouse: '洪楼广场书阁',
    ownerId: 'O001',
    county: '历城区',
    address: '洪家楼南路9号',
    at: [36.6853, 117.0663],
    warehouseType: 3,
    smartCabinetType: 1,
    workTime: '全天开放',
    sharePrintlnType: 1,
    showLatticeType: 1,
    returnPositionType: 4,
    shareBookPositionType: 1,
    shareBookPosition: '006-3-1FL,006-3-1FR',
    shareBookPositionImage: '',
  },
  {
    warehouse: '奥体中心书阁',
    address: '经十路8888号',
    at: [36.6566, 117.1226],
    workTime: '09:00-21:00',
    shareBookFreeType: 2,
  },
  {
    warehouse: '齐鲁软件园书阁',
    address: '舜华路1号齐鲁软件园创业广场B座',
    at: [36.6672, 117.1338],
    warehouseType: 4,
    workTime: '工作日 08:30-18:30',
    privacyStatus: 1,
  },
  {
    warehouse: '槐荫亲子书阁',
    county: '槐荫区',
    address: '经十路与腊山河东路路口北侧12号楼',
    at: [36.6546, 116.9015],
    warehouseClassType: 2,
    warehouseType: 2,
    orderFetchType: 2,
    workTime: '09:30-20:30',
  },
  {
    warehouse: '北园大街书阁',
    county: '天桥区',
    address: '北园大街548号',
    at: [36.6862, 116.9935],
    scheduleLatticeCode: '010-4-1-1',
    shareVerifyType: 0,
    workTime: '08:00-19:00',
  },
  {
    warehouse: '山大南路读书会',
    county: '历城区',
    address: '山大南路27号知新楼2层',
    at: [36.6762, 117.0577],
    warehouseType: 4,
    smartCabinetType: 1,
    orderFetchType: 2,
    workTime: '07:30-22:00',
    returnPositionType: 4,
  },
  {
    warehouse: '明水古城书阁',
    county: '章丘区',
    address: '章丘区汇泉路66号',
    at: [36.7121, 117.5346],
    workTime: '09:00-17:30',
  },
  {
    warehouse: '阿木的书房',
    address: '历山路甲5号楼3单元',
    at: [36.6647, 117.0371],
    warehouseType: 5,
    ownerType: 2,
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
      warehouseType: 1,
      warehouseClassType: 1,
      status: 1,
      ownerType: 1,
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
      smartCabinetType: 2,
      orderFetchType: 1,
      returnOrderFetchType: 1,
      borrowPositionType: 1,
      borrowBookPosition: '',
      borrowPositionImage: '',
      returnPositionType: 3,
      returnPositionLattice: '',
      returnPositionImage: `pavilion-${warehouseCode}-return`,
      shareVerifyType: 1,
      shareBookPositionType: 3,
      shareBookPosition: '',
      shareBookPositionImage: `pavilion-${warehouseCode}-return`,
      shareBookSubsidyAmount: 1,
      shareBookFreeType: 1,
      sharePrintlnType: 2,
      adviseReceivedBookClassification: 1,
      latticeName: 'Pagora',
      bookFreeLatticeName: '',
      showLatticeType: 2,
      privacyStatus: 2,
      findBookRegisterType: 2,
      allowOthersContactActivityType: 1,
      creditFreeDepositType: 1,
      ...given,
    }
  }),
)

export function pavilionOf(db: Db, warehouseCode: string) {
  return db.pavilions.find((pavilion) => pavilion.warehouseCode === warehouseCode)
}
