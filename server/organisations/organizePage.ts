import { isActivityIn } from '@/activities/shared/activityStatus'
import { bookTypes } from '@/foundation/records/bookCategory'
import { noteTypes } from '@/knowledge/shared/noteTypes'
import { contentStatus, isEnabled, jumpTypes } from '@/organisations/shared/pageContent'
import { byDistance } from '../foundation/bookWarehouse'
import { newId } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, paged, refuse } from '../framework/routes'
import { isPublic } from '../knowledge/posts'
import { stockOf } from '../records/copies'
import { pavilionOf } from '../records/pavilions'
import { kilometres, placeOf } from '../records/places'
import { matchesTitle, type BookCategory } from '../records/titles'
import { faceOf } from '../records/users'

declare module '../framework/records' {
  interface Db {
    organizePages: OrganizePage[]
    organizeBanners: OrganizeBanner[]
    organizeCultures: OrganizeCulture[]
  }
}

export interface OrganizePage {
  /** Also the id of its organisation. */
  id: string
  organizeName: string
  displayName: string
  title: string
  imageId: string
  centerLongitude: number | null
  centerLatitude: number | null
  warehouseCodes: string[]
}

/** What banners and articles have in common. */
export interface OrganizeContent {
  id: string
  organizeId: string
  title: string
  imageId: string
  /** The lowest comes first. */
  orders: number
  /** See `contentStatus`. */
  status: 1 | 2 | 3
}

interface OrganizeBanner extends OrganizeContent {
  subTitle: string
  /** See `jumpTypes`. */
  jumpType: '' | '1' | '2'
  jumpTarget: string
}

interface OrganizeCulture extends OrganizeContent {
  summary: string
  /** HTML. */
  content: string
}

const organizeId = 'O001'

records('organizePages', () => [
  {
    id: organizeId,
    organizeName: '泉城读书联盟',
    displayName: '泉城读书',
    title: '一城泉水，半城书香',
    imageId: 'scene-7',
    centerLongitude: 117.022,
    centerLatitude: 36.6675,
    warehouseCodes: ['001', '002', '003', '006'],
  },
])

records('organizeBanners', (db, random) => {
  const banners: Pick<OrganizeBanner, 'title' | 'jumpType' | 'jumpTarget' | 'status'>[] = [
    {
      title: '本月共读',
      jumpType: jumpTypes.page,
      jumpTarget: `/pageshome/pages/bookDetails?id=${db.titles[0]!.id}`,
      status: contentStatus.enabled,
    },
    {
      title: '到书城逛逛',
      jumpType: jumpTypes.page,
      jumpTarget: '/pages/bookCity/index',
      status: contentStatus.enabled,
    },
    { title: '秋日读书节', jumpType: '', jumpTarget: '', status: contentStatus.unused },
    {
      title: '暑期阅读计划',
      jumpType: jumpTypes.link,
      jumpTarget: 'https://example.com/summer',
      status: contentStatus.disabled,
    },
  ]
  return banners.map((banner, index) => ({
    id: newId('OB', random),
    organizeId,
    imageId: `scene-${index + 1}`,
    subTitle: '一城泉水，半城书香',
    orders: index + 1,
    ...banner,
  }))
})

const articles = [
  [
    '泉水边的第一座书阁',
    '从街角的一排书架开始，邻居们把读过的书带来，又把想读的书带走。',
    contentStatus.enabled,
  ],
  ['大明湖畔的晨读会', '每周六早上七点，一群人在湖边轮流朗读，已经坚持了三年。', contentStatus.enabled],
  ['孩子们的小小图书管理员', '整理书架、推荐好书，趵突泉儿童书阁把一个下午交给孩子。', contentStatus.enabled],
  ['一本书的漂流日记', '一本《边城》两年里去过十七个家，扉页上写满了留言。', contentStatus.enabled],
  ['老街巷里的藏书人', '他把攒了四十年的书分给了整条街。', contentStatus.unused],
  ['去年的阅读报告', '这一年，我们一起读了一万两千本书。', contentStatus.disabled],
] as const

records('organizeCultures', (_db, random) =>
  articles.map(([title, summary, status], index) => ({
    id: newId('OC', random),
    organizeId,
    title,
    imageId: `scene-${index + 3}`,
    summary,
    content: [
      '<h2>书香就在家门口</h2>',
      '<p>起初只有几十本书和一张借阅登记表。来的人多了，书架一格一格加上去，<strong>读书成了街坊之间的新话题</strong>。</p>',
      '<p>如今，联盟的书阁连在了一起，在这里借的书，也可以还到别的书阁。</p>',
      '<ul><li>把读过的书带来共享</li><li>参加每月一次的共读</li><li>在知圈写下你的笔记</li></ul>',
    ].join(''),
    orders: index + 1,
    status,
  })),
)

/** The banners or articles of a page that readers see, in their order. */
const enabled = <Row extends OrganizeContent>(rows: Row[], id: string) =>
  rows
    .filter((row) => row.organizeId === id && isEnabled(row))
    .sort((one, other) => one.orders - other.orders)

const pageOf = (db: Db, id: string) => db.organizePages.find((page) => page.id === id)

const pavilionsOf = (db: Db, page?: OrganizePage) =>
  db.pavilions.filter(({ warehouseCode }) => page?.warehouseCodes.includes(warehouseCode))

function pageRow(page: OrganizePage) {
  const { id, organizeName, displayName, title, imageId, centerLongitude, centerLatitude } = page
  return { id, organizeName, displayName, title, imageId, centerLongitude, centerLatitude }
}

/** Pages near a place, the one with the nearest pavilion first. */
get('/client/organizePage/query', ({ db, fields }) => {
  const place = placeOf(fields)
  const away = (page: OrganizePage) =>
    place ? Math.min(...pavilionsOf(db, page).map((pavilion) => kilometres(pavilion, place))) : 0
  const near = db.organizePages.filter((page) => away(page) < 50)
  return paged(near.sort((one, other) => away(one) - away(other)).map(pageRow), fields)
})

get('/client/organizePage/queryByWarehouse', ({ db, fields }) =>
  db.organizePages.filter(({ warehouseCodes }) => warehouseCodes.includes(fields.warehouseCode)).map(pageRow),
)

get('/client/organizePage/detail', ({ db, fields }) => {
  const page = pageOf(db, fields.id)
  if (!page) return
  const bannerList = enabled(db.organizeBanners, page.id).map(({ id, imageId, jumpType, jumpTarget }) => ({
    id,
    imageId,
    jumpType,
    jumpTarget,
  }))
  const cultureList = enabled(db.organizeCultures, page.id).map(({ id, title, imageId }) => ({
    id,
    title,
    imageId,
  }))
  return { ...pageRow(page), bannerList, cultureList }
})

get('/client/organizePage/warehouses', ({ db, fields }) => {
  const { keyword, warehouseTypeArr } = fields
  const found = pavilionsOf(db, pageOf(db, fields.id)).filter(
    ({ warehouse, warehouseType, warehouseCode, shareVerifyType }) =>
      warehouse.includes(keyword) &&
      (!fields.warehouseCode || warehouseCode === fields.warehouseCode) &&
      (!fields.shareVerifyType || String(shareVerifyType) === fields.shareVerifyType) &&
      (!warehouseTypeArr || warehouseTypeArr.split(',').includes(String(warehouseType))),
  )
  return paged(byDistance(found, fields), fields)
})

const codesOf = (db: Db, id: string) => pageOf(db, id)?.warehouseCodes ?? refuse('页面不存在或已停用')

/** The titles with copies in these pavilions, the most borrowed first. */
function titlesIn(db: Db, codes: string[], wanted: (title: BookCategory) => unknown = () => true) {
  const here = db.copies.filter(({ warehouseId }) => codes.includes(warehouseId))
  return db.titles
    .filter(wanted)
    .map((title) => ({ title, copies: here.filter(({ categoryId }) => categoryId === title.id) }))
    .filter(({ copies }) => copies.length)
    .map(({ title, copies }) => ({
      title,
      counts: stockOf(copies),
      loans: copies.reduce((sum, { loanTimes }) => sum + loanTimes, 0),
    }))
    .sort((one, other) => other.loans - one.loans)
}

function titleRow({ title, counts: { stock, frozen } }: ReturnType<typeof titlesIn>[number]) {
  const { id, categoryName, seriesName, author, frontImgId, rent, discount, defaultDiscount } = title
  const prices = { rent, discount, defaultDiscount }
  return {
    id,
    title: categoryName,
    seriesName,
    author,
    imageId: frontImgId,
    stock,
    frozen,
    ...prices,
  }
}

const sections: Record<string, (db: Db, codes: string[]) => object[]> = {
  activities: (db, codes) =>
    db.activities
      .filter(
        (activity) => codes.includes(activity.warehouseCode) && isActivityIn(activity, 'open', 'signUpOver'),
      )
      .map(({ id, activityName, coverImageId, promotionImage, activityTime, address, warehouseCode }) => ({
        id,
        title: activityName,
        imageId: coverImageId,
        promotionImage,
        activityTime,
        address,
        warehouseName: pavilionOf(db, warehouseCode)?.warehouse,
      })),
  books: (db, codes) => titlesIn(db, codes).map(titleRow),
  dynamics: (db) =>
    db.bookNotes
      .filter((note) => note.noteType === noteTypes.reading && isPublic(note))
      .map(({ id, title, comment, imageId, userId }) => ({
        id,
        title: title || comment,
        imageId,
        ...faceOf(db, userId),
      })),
}

get('/client/organizePage/content', ({ db, fields }) =>
  paged((sections[fields.type] ?? refuse('内容类型不正确'))(db, codesOf(db, fields.id)), fields),
)

get('/client/organizePage/borrowBooks', ({ db, fields }) => {
  const forSale = Number(fields.bookType) === bookTypes.used
  const wanted = (title: BookCategory) =>
    matchesTitle(title, fields.keyword) &&
    (['classification1', 'classification2'] as const).every(
      (name) => !fields[name] || title[name] === fields[name],
    )
  const rows = titlesIn(db, codesOf(db, fields.id), wanted)
    .filter(({ counts }) => (forSale ? counts.saleStock : counts.stock))
    .map((row) => ({
      ...titleRow(row),
      browseStock: row.counts.browseStock,
      secondAvailable: row.counts.saleStock,
    }))
  return paged(rows, fields)
})

get('/client/organizeCulture/query', ({ db, fields }) =>
  paged(
    enabled(db.organizeCultures, fields.organizeId).map(({ id, title, imageId, summary }) => ({
      id,
      title,
      imageId,
      summary,
    })),
    fields,
  ),
)

get('/client/organizeCulture/detail', ({ db, fields }) => {
  const { id, title, imageId, summary, content } =
    db.organizeCultures.find((article) => article.id === fields.id && isEnabled(article)) ??
    refuse('内容不存在或已停用')
  return { id, title, imageId, summary, content }
})
