/*
 * Lists the groups that collect books and the points where they can be dropped off, and records
 * donations to a group or to the personal points. The points are built from pavilion records, so
 * the pavilions must be there when they are first read. A donation is stored only if its point
 * belongs to the chosen group or kind.
 */
import type { DropOffPoint, OrganizeGroup, OrganizeGroupDonation } from '@/partners/shared/organizeGroup'
import { records, type Db } from '../framework/records'
import { get, post, refuse } from '../framework/routes'

declare module '../framework/records' {
  interface Db {
    organizeGroups: OrganizeGroup[]
    /** By group id; under '' those for personal donations. */
    dropOffPoints: Record<string, DropOffPoint[]>
    donations: (OrganizeGroupDonation & { userId: string })[]
  }
}

records('organizeGroups', () =>
  ['乡村小学图书角计划', '泉城志愿者协会', '银龄阅读公益社'].map((name, index) => ({
    id: `OG${index + 1}`,
    name,
    logo: `scene-${index + 5}`,
  })),
)

records('dropOffPoints', (db) => {
  // Takes positions in `db.pavilions`, not ids: `at(0, 6)` gives the points GA1 and GA7.
  const at = (...places: number[]) =>
    places.map((place) => {
      const { warehouse, workTime, province, city, county, address, contactNumber, latitude, longitude } =
        db.pavilions[place]!
      const name = warehouse.replace('书阁', '捐赠点')
      return {
        id: `GA${place + 1}`,
        name,
        serviceTime: workTime,
        province,
        city,
        county,
        address,
        contactNumber,
        latitude,
        longitude,
      }
    })
  // OG3 has no points, so a donation to it is refused whatever address is sent.
  return { '': at(0, 6), OG1: at(1, 2), OG2: at(5), OG3: [] }
})

records('donations', () => [])

const pointsOf = (db: Db, organizeId: string) => db.dropOffPoints[organizeId] ?? []

get('/client/organizeGroup/queryWithOutPage', ({ db }) => db.organizeGroups)
get('/client/organizeGroupAddress/queryPersonAddress', ({ db }) => pointsOf(db, ''))
// Without a group id the list is empty; the personal points have their own route.
get('/client/organizeGroupAddress/queryWithOutPage', ({ db, fields }) =>
  fields.organizeId ? pointsOf(db, fields.organizeId) : [],
)

post<OrganizeGroupDonation>('/client/handleOrder/organizeGroupAdd', ({ db, user, body, fields }) => {
  // Any type other than 2 counts as a personal donation.
  const toGroup = body.organizeType === 2
  const points = pointsOf(db, toGroup ? fields.organizeId : '')
  if (!points.some(({ id }) => id === body.addressId)) refuse('捐赠点不存在')
  // Written as a negated range so that a missing or non-numeric count fails as well; 1 and 1000
  // still pass.
  if (!(body.bookNum >= 1 && body.bookNum <= 1000)) refuse('图书数量不正确')
  if (!db.uploads.has(body.qualifiedImg)) refuse('图书图片不存在')
  db.donations.push({ ...body, userId: user.userId })
})
