// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { notice } from '@/runtime/overlays'
import type { Flag } from './index'
// Compiled before the tests start: on a busy machine that would take the first one's time.
import './index'

const opened = vi.hoisted(() => ({ pages: [] as string[], top: { route: 'pages/index/index', query: {} } }))
vi.mock('@/runtime/pages', async (original) => ({
  ...(await original<object>()),
  topPage: () => opened.top,
  openPage: async (target: string, query?: object) => {
    opened.pages.push(target + (query ? JSON.stringify(query) : ''))
    opened.top = { route: target.slice(1), query: {} }
    return true
  },
  replacePage: async (target: string) => void opened.pages.push(`replaced by ${target}`),
}))

let sent: { url: URL; body: string }[] = []
let answer: { status?: number; body?: unknown } | undefined

type Request = typeof import('./index')
let request: Request

const reply = (resultCode: string, resultDes = '操作成功', data: unknown = 1) => ({
  body: { resultCode, resultDes, data },
})

beforeEach(async () => {
  vi.resetModules()
  localStorage.clear()
  sent = []
  opened.pages = []
  opened.top = { route: 'pages/index/index', query: {} }
  notice.value = undefined
  answer = reply('000000')
  vi.stubGlobal('fetch', async (url: string, options: RequestInit = {}) => {
    sent.push({ url: new URL(url), body: String(options.body ?? '') })
    if (!answer) throw new TypeError('no network')
    const text = typeof answer.body === 'string' ? answer.body : JSON.stringify(answer.body)
    return new Response(text, { status: answer.status ?? 200 })
  })
  request = await import('./index')
})

const toast = async () => (await import('@/runtime/overlays')).notice.value?.text

describe('what is sent', () => {
  beforeEach(() => {
    localStorage.cityName = JSON.stringify({ id: 37, name: '历下区' })
    localStorage.organizeId = JSON.stringify('org')
    localStorage.token = JSON.stringify('secret')
  })

  it.each<[string, () => Promise<unknown>, string]>([
    ['a query', () => request.getData('/a', { x: '&#' }), '/a?x=%26%23&regionId=37&organizeId=org'],
    ['a path with a query', () => request.get('/a?b=1#2#3'), '/a?b=1%232%233&regionId=37&organizeId=org'],
    ['no region', () => request.getData('/a', { regionId: 'wu' }), '/a?regionId=&organizeId=org'],
    ['no organisation', () => request.getData('/a', {}, 'organizeNo'), '/a?regionId=37'],
    ['an exempt path', () => request.getData('/client/bookItem/query'), '/client/bookItem/query?regionId=37'],
    [
      'a region of its own on a study path',
      () => request.getData('/client/personalBookstore/x', { regionId: 5 }),
      '/client/personalBookstore/x?regionId=5&organizeId=org',
    ],
  ])('%s', async (_, ask, address) => {
    await ask()
    expect(sent[0]!.url.href).toBe(new URL(address, location.origin).href)
  })

  it('a form without region when the caller hides it, and lists as they are', async () => {
    await request.post('/a', { isHiddenRegionId: 1, name: '红 楼', gone: undefined })
    await request.postJson('/b', [{ id: 1 }])
    expect(sent.map(({ body }) => body)).toEqual(['name=%E7%BA%A2%20%E6%A5%BC&organizeId=org', '[{"id":1}]'])
  })
})

describe('who hears a reply', () => {
  type Case = [
    ask: 'post' | 'postJson' | 'get' | 'getData',
    path: string,
    flag: Flag | undefined,
    heard: boolean,
    toast?: string,
  ]
  it.each<Case>([
    ['post', '/a', undefined, false, '库存不足'],
    ['post', '/a', true, true, '库存不足'],
    ['post', '/a', 'wutip', true],
    ['post', '/client/orderLoan/renewFeeCalculate', undefined, false],
    ['postJson', '/a', undefined, true, '库存不足'],
    ['postJson', '/a', 'wutip', true, '库存不足'],
    ['postJson', '/client/orderLoan/add', undefined, true],
    ['get', '/a', undefined, true],
    ['getData', '/a', undefined, false, '库存不足'],
    ['getData', '/a', 'wutip', true],
    ['getData', '/client/card/bindingCard', undefined, true],
    ['getData', '/client/personalBookstore/x', undefined, true, '库存不足'],
    ['getData', '/client/personalBookstore/x', 'background', true],
  ])('a failure of %s %s with the flag %s', async (ask, path, flag, heard, text) => {
    answer = reply('500001', '库存不足')
    const result = ask === 'get' ? await request.get(path, flag) : await request[ask](path, {}, flag)
    expect(!!result).toBe(heard)
    expect(await toast()).toBe(text)
  })

  it('always settles, with a message when the server could not be reached', async () => {
    for (const trouble of [undefined, { status: 502, body: '<html>' }, { status: 500, body: {} }]) {
      answer = trouble
      expect(await request.getData('/a', {}, undefined, true)).toBeUndefined()
      expect(await toast()).toBe('网络异常，请重试')
    }
    answer = undefined
    expect(await request.getData('/client/personalBookstore/x')).toMatchObject({
      resultCode: 'NETWORK_ERROR',
    })
  })
})

describe('reactions of the whole app', () => {
  it('leads to the login once, when the user has sent something', async () => {
    answer = reply('001001', '未登录')
    await request.atStart(() => request.getData('/start'))
    await request.getData('/what/a/page/asks')
    expect(opened.pages).toEqual([])
    expect(await request.post('/a')).toBeUndefined()
    opened.top = { route: 'pages/index/index', query: {} }
    await request.post('/a')
    expect(opened.pages).toEqual(['/pages/index/login'])
    expect(await toast()).toBe('未登录')

    // The next login may expire, too.
    localStorage.token = '"new"'
    await request.post('/a')
    expect(opened.pages).toHaveLength(2)
  })

  it('leads to the login with each tap that waits for a GET', async () => {
    answer = reply('001001', '未登录')
    for (const taps of [1, 2]) {
      opened.top = { route: 'pages/index/index', query: {} }
      expect(await request.getByTap('/a')).toBeUndefined()
      expect(opened.pages).toHaveLength(taps)
    }
  })

  it('opens one region picker for many requests', async () => {
    answer = reply('101010', '请选择地区')
    const [first, second] = await Promise.all([request.get('/a'), request.getData('/b'), request.post('/c')])
    expect([first?.resultCode, second]).toEqual(['101010', undefined])
    expect(opened.pages).toEqual(['/pageshome/pages/cityPosition{"from":"findbooks"}'])
  })

  it('takes a study page that needs a login away and brings it back afterwards', async () => {
    localStorage.token = '"old"'
    opened.top = { route: 'pagesstudy/pages/orderDetail', query: { id: '7' } }
    answer = { status: 401, body: { resultCode: '001001', resultDes: '未登录' } }
    await request.getData('/client/personalBookstore/order', {}, 'background')
    expect([localStorage.token, opened.pages]).toEqual([undefined, []])
    await request.getData('/client/personalBookstore/order')
    expect(opened.pages).toEqual(['replaced by /pages/index/login'])
  })
})
