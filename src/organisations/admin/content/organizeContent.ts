import type { Sparse } from '@/foundation/records/sparse'
import type { Rows } from '@/foundation/request'
import { nextPage } from '@/foundation/request/paging'
import { rowsIn } from '@/foundation/request/rowsOf'
import { jumpTypes } from '../../shared/pageContent'
import { request } from '../organizeAdminClient'

export type ContentKind = 'banner' | 'culture'

/** A banner or a culture article of an organisation's page. */
export type OrganizeContent = Sparse<{
  id: string
  organizeId: string | number
  title: string
  imageId: string
  orders: number | string
  /** See `contentStatus`. */
  status: number | string
  subTitle: string
  jumpType: string | number
  jumpTarget: string
  summary: string
  /** HTML */
  content: string
}>

export const kindOf = (type?: string): ContentKind => (type === 'culture' ? 'culture' : 'banner')

export const kindNames = { banner: '轮播图', culture: '文化内容' }

export function contentApi(kind: ContentKind) {
  const family = `/applet/${kind === 'banner' ? 'organizeBanner' : 'organizeCulture'}`
  const query = (fields: object) => request<Rows<OrganizeContent>>(`${family}/query`, fields)

  return {
    query,
    /** The item that shows a picture, on whichever page of the list. */
    async withPicture(organizeId: string, imageId: string) {
      const pageSize = 20
      for (let pageNum = 1; ;) {
        const page = await query({ organizeId, pageFlag: true, pageNum, pageSize })
        const rows = rowsIn(page)
        const found = rows.find((row) => String(row.imageId) === imageId)
        const next = nextPage(page, rows, pageNum, pageSize)
        if (found || next <= pageNum) return found
        pageNum = next
      }
    },
    detail: (id: string) => request<OrganizeContent>(`${family}/detail`, { id }),
    post: (operation: 'add' | 'update' | 'enable' | 'disable' | 'delete', data: object) =>
      request(`${family}/${operation}`, data, 'POST'),
  }
}

const statuses: Partial<Record<string, { text: string; badge: string }>> = {
  1: { text: '待启用', badge: 'badge-price' },
  2: { text: '启用', badge: 'badge-success' },
  3: { text: '停用', badge: 'badge-soft' },
}

export const statusOf = ({ status }: OrganizeContent) =>
  statuses[String(status)] ?? { text: '未知', badge: 'badge-soft' }

export const jumpOptions = [
  { value: '', label: '不跳转', placeholder: '不跳转时留空', note: '需要跳转时请选择类型并填写目标' },
  {
    value: jumpTypes.page,
    label: '内链',
    placeholder: '用户端页面路径 /pages/…（选填）',
    note: '填写用户端小程序的页面路径，可包含参数',
  },
  {
    value: jumpTypes.link,
    label: '外部链接',
    placeholder: 'HTTP/HTTPS 链接（选填）',
    note: '外部链接需在用户端配置业务域名',
  },
] as const

const formFields = [
  'title',
  'imageId',
  'subTitle',
  'jumpType',
  'jumpTarget',
  'summary',
  'content',
  'orders',
] as const

type ContentForm = Record<(typeof formFields)[number], string>

export const formOf = (item: OrganizeContent) =>
  Object.fromEntries(formFields.map((name) => [name, String(item[name] ?? '')])) as ContentForm

const largestOrder = 2 ** 31 - 1

function bannerFields({ subTitle, jumpType, jumpTarget: typed }: ContentForm) {
  const jumpTarget = typed.trim()
  if (jumpTarget) {
    if (jumpType !== jumpTypes.page && jumpType !== jumpTypes.link) throw new Error('请先选择跳转类型')
    if (jumpType === jumpTypes.page && !/^\/[^\s/]\S*$/.test(jumpTarget))
      throw new Error('请填写以 / 开头的页面路径')
    if (jumpType === jumpTypes.link && !/^https?:\/\/[^\s/]+(\/\S*)?$/.test(jumpTarget))
      throw new Error('请填写有效 HTTP/HTTPS 链接')
  }
  return { subTitle: subTitle.trim(), jumpType: jumpTarget ? jumpType : '', jumpTarget }
}

function articleFields({ summary, content }: ContentForm) {
  if (!summary.trim()) throw new Error('请填写摘要')
  if (!content.replace(/<[^>]*>|&nbsp;|\s/g, '') && !/<img\b/i.test(content)) throw new Error('请填写内容')
  return { summary: summary.trim(), content }
}

/** What a save sends of the form. Throws its first fault. */
export function recordOf(kind: ContentKind, form: ContentForm) {
  const title = form.title.trim()
  const orders = Number(form.orders)
  if (!title || title.length > 64) throw new Error('请填写标题，最多64字')
  if (!form.imageId) throw new Error('请上传图片')
  if (!/^\d+$/.test(form.orders) || orders > largestOrder) throw new Error('排序必须为有效的非负整数')
  return { title, imageId: form.imageId, orders, ...(kind === 'banner' ? bannerFields : articleFields)(form) }
}
