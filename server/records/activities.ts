import { newId } from '../framework/ids'
import { records } from '../framework/records'
import { timeText } from '../framework/time'
import { eventPoster } from '../pictures/still'
import { momentOf } from './posts'
import { activityList } from './postTexts'
import { keepPicture } from './uploads'

declare module '../framework/records' {
  interface Db {
    activities: ActivityWarehouse[]
  }
}

export interface ActivityWarehouse {
  id: string
  /** "1" a pavilion's, "2" a user's */
  activityOwnerType: '1' | '2'
  warehouseCode: string
  activityName: string
  province: string
  city: string
  county: string
  countyCode: string
  latitude: number
  longitude: number
  address: string
  activityTime: string
  activityEndTime: string
  /** Seconds. */
  activityDuration: number
  registrationDeadline: string
  contactPhone: string
  promotionImage: string
  coverImageId: string
  /** Blocks of text and pictures as JSON. */
  activityIntroduction: string
  /** 1 for single people, 2 for families, 3 none */
  registrationForm: 1 | 2 | 3
  maxRegistrationCount: number | null
  maxAdultCount: number | null
  maxChildCount: number | null
  /** 1 free, 2 paid */
  registrationFeeType: 1 | 2
  registrationFee: number | null
  adultFeeType: 1 | 2 | null
  childFeeType: 1 | 2 | null
  adultFeeAmount: number | null
  childFeeAmount: number | null
  /** 1 on the spot, 2 none */
  signInType: 1 | 2
  /** 1 draft, 2 open for registration, 3 registration closed, 4 over, 5 cancelled */
  status: 1 | 2 | 3 | 4 | 5
  createTime: string
}

const day = 24 * 60 * 60 * 1000
const duration = 2 * 60 * 60

records('activities', (db, random) => {
  const list = activityList.trim().split('\n')
  return list.map((line, index): ActivityWarehouse => {
    const [activityName = '', days, hour, form, fee, introduction = ''] = line.split('|')
    const pavilion = db.pavilions[(index * 5) % 7]!
    const start = new Date(db.madeAt + Number(days) * day).setHours(Number(hour), 0, 0, 0)
    const registrationForm = Number(form) as 1 | 2 | 3
    const isFamily = registrationForm === 2
    const amount = Number(fee) || null
    const feeType = amount ? 2 : 1
    const blocks = [{ type: 'text', value: introduction, show: false, index: 0 }]
    const poster = () => eventPoster(activityName, pavilion.warehouse, index)
    const { warehouseCode, province, city, county, countyCode, latitude, longitude, address } = pavilion
    return {
      id: newId('HD', random),
      activityOwnerType: '1',
      ...{ warehouseCode, province, city, county, countyCode, latitude, longitude, address },
      activityName,
      activityTime: timeText(start),
      activityEndTime: timeText(start + duration * 1000),
      activityDuration: duration,
      registrationDeadline: timeText(start - day / 4),
      contactPhone: '13900000001',
      promotionImage: [keepPicture(db, `event-${index + 1}`, poster), `pavilion-${warehouseCode}-2`].join(
        ',',
      ),
      coverImageId: '',
      activityIntroduction: JSON.stringify(blocks),
      registrationForm,
      maxRegistrationCount: registrationForm === 3 ? null : random.int(8, 30),
      maxAdultCount: isFamily ? 2 : null,
      maxChildCount: isFamily ? 2 : null,
      registrationFeeType: feeType,
      registrationFee: isFamily ? null : amount,
      adultFeeType: isFamily ? 1 : null,
      childFeeType: isFamily ? feeType : null,
      adultFeeAmount: null,
      childFeeAmount: isFamily ? amount : null,
      signInType: registrationForm === 3 ? 2 : 1,
      status: 2,
      createTime: momentOf(db, random, index, list.length),
    }
  })
})
