import { expect, test, vi } from 'vitest'
import { formOf, recordOf, type ContentKind, type OrganizeContent } from './organizeContent'

vi.mock('@/runtime/pages', () => ({}))

const valid = { title: ' 共读 ', imageId: 'I1', orders: 1, summary: '摘要', content: '<p>正文</p>' }
const saved = (kind: ContentKind, change: OrganizeContent) => recordOf(kind, formOf({ ...valid, ...change }))

const order = '排序必须为有效的非负整数'
const path = '请填写以 / 开头的页面路径'
const link = '请填写有效 HTTP/HTTPS 链接'

test.each<[ContentKind, OrganizeContent, string]>([
  ['banner', { title: '书'.repeat(65), imageId: '' }, '请填写标题，最多64字'],
  ['banner', { imageId: null, orders: '' }, '请上传图片'],
  ['banner', { orders: '' }, order],
  ['banner', { orders: '1.5' }, order],
  ['banner', { orders: '2147483648' }, order],
  ['banner', { jumpTarget: '/pages/a' }, '请先选择跳转类型'],
  ['banner', { jumpType: 1, jumpTarget: '/' }, path],
  ['banner', { jumpType: 1, jumpTarget: '//example.com' }, path],
  ['banner', { jumpType: 1, jumpTarget: '/pages/a b' }, path],
  ['banner', { jumpType: 2, jumpTarget: 'https://' }, link],
  ['banner', { jumpType: 2, jumpTarget: 'HTTPS://a' }, link],
  ['culture', { summary: ' ' }, '请填写摘要'],
  ['culture', { content: '<p> &nbsp;</p><p><br></p>' }, '请填写内容'],
])('a %s with %j is refused: %s', (kind, change, text) => expect(() => saved(kind, change)).toThrow(text))

test.each<[ContentKind, OrganizeContent, OrganizeContent]>([
  ['banner', { orders: '007' }, { title: '共读', orders: 7 }],
  ['banner', { orders: '2147483647', jumpType: 2 }, { jumpType: '', jumpTarget: '' }],
  ['banner', { jumpType: 1, jumpTarget: ' /pages/a?id=1 ' }, { jumpType: '1', jumpTarget: '/pages/a?id=1' }],
  ['banner', { jumpType: 2, jumpTarget: 'https://a' }, { jumpType: '2' }],
  ['culture', { content: '<IMG src="a">' }, { content: '<IMG src="a">' }],
])('a %s with %j is sent with %j', (kind, change, sent) => expect(saved(kind, change)).toMatchObject(sent))
