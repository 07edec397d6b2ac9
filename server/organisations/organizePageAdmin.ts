// The administrators' side of an organisation's page, with its banners and articles.
import { splitCodes } from '@/organisations/people/person'
import { contentStatus } from '@/organisations/shared/pageContent'
import { newId } from '../framework/ids'
import type { Db } from '../framework/records'
import { get, paged, post, refuse, remove, type Call } from '../framework/routes'
import { administered, isAdminOf, pavilionsOf } from './members'
import type { OrganizeContent, OrganizePage } from './organizePage'

function ownPage({ db, user }: Call, id: string) {
  administered(db, user, id)
  return db.organizePages.find((page) => page.id === id) ?? refuse('组织主页不存在')
}

const pageRow = ({ warehouseCodes, ...page }: OrganizePage) => ({
  ...page,
  warehouseIds: warehouseCodes.join(','),
  warehouseNum: warehouseCodes.length,
})

get('/client/applet/organizePage/query', ({ db, user, fields }) => {
  const pages = db.organizePages.filter(
    ({ id, organizeName }) => isAdminOf(db, user.userId, id) && organizeName.includes(fields.organizeName),
  )
  return paged(pages.map(pageRow), fields)
})

get('/client/applet/organizePage/detail', (call) => pageRow(ownPage(call, call.fields.id)))

post('/client/applet/organizePage/update', (call) => {
  const { id, organizeName, displayName, title, imageId } = call.fields
  const page = ownPage(call, id)
  if (!organizeName || !title) refuse('名称和页面标题不能为空')
  Object.assign(page, { organizeName, displayName, title, imageId })
})

post('/client/applet/organizePage/updateWarehouse', (call) => {
  const page = ownPage(call, call.fields.id)
  const owned = pavilionsOf(call.db, page.id).map(({ warehouseCode }) => warehouseCode)
  const codes = splitCodes(call.fields.warehouseIds)
  if (codes.some((code) => ![...owned, ...page.warehouseCodes].includes(code))) refuse('书阁不属于该组织')
  page.warehouseCodes = codes
})

function answerContent(family: string, prefix: string, rowsOf: (db: Db) => OrganizeContent[], own: string[]) {
  const path = `/client/applet/${family}`

  function ownItem(call: Call) {
    const item = rowsOf(call.db).find(({ id }) => id === call.fields.id) ?? refuse('内容不存在')
    ownPage(call, item.organizeId)
    return item
  }

  function written({ fields }: Call) {
    const { title, imageId, orders } = fields
    if (!title || !imageId || !/^\d+$/.test(orders)) refuse('请填写标题、图片和排序')
    return {
      ...Object.fromEntries(own.map((name) => [name, fields[name]])),
      title,
      imageId,
      orders: Number(orders),
    }
  }

  get(`${path}/query`, (call) => {
    const { id } = ownPage(call, call.fields.organizeId)
    const items = rowsOf(call.db).filter(({ organizeId }) => organizeId === id)
    return paged(
      items.sort((one, other) => one.orders - other.orders),
      call.fields,
    )
  })
  get(`${path}/detail`, ownItem)
  post(`${path}/add`, (call) => {
    const organizeId = ownPage(call, call.fields.organizeId).id
    rowsOf(call.db).unshift({ ...written(call), id: newId(prefix), organizeId, status: contentStatus.unused })
  })
  post(`${path}/update`, (call) => void Object.assign(ownItem(call), written(call)))
  post(`${path}/enable`, (call) => void (ownItem(call).status = contentStatus.enabled))
  post(`${path}/disable`, (call) => void (ownItem(call).status = contentStatus.disabled))
  post(`${path}/delete`, (call) => remove(rowsOf(call.db), ownItem(call)))
}

answerContent('organizeBanner', 'OB', (db) => db.organizeBanners, ['subTitle', 'jumpType', 'jumpTarget'])
answerContent('organizeCulture', 'OC', (db) => db.organizeCultures, ['summary', 'content'])
