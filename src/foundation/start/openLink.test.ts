// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { openPage, pageStack, relaunchPage, topPage } from '@/runtime/pages'
import { addressOf, registerPages } from '@/runtime/routeTable'
import { showToast } from '@/runtime/overlays'
import { leavingGuards } from '../navigation/back'
import { openLink } from './openLink'

vi.mock('@/runtime/overlays', async (original) => ({ ...(await original<object>()), showToast: vi.fn() }))

const page = async () => ({ default: {} })
registerPages({
  'pages/index/starePage': page,
  'pages/index/index': page,
  'pages/index/login': page,
  'pageshome/pages/loginRules/index': page,
})
vi.spyOn(history, 'go').mockImplementation(() => {})

const shell = '/pages/index/index'
const login = '/pages/index/login?scene=0'
const agreements = '/pageshome/pages/loginRules/index'
const opened = () => pageStack.map(({ route, query }) => addressOf(route, query))

beforeEach(async () => {
  vi.mocked(showToast).mockClear()
  await relaunchPage(shell)
})

test.each([
  ['pagora://pages/index/login?scene=0', [shell, login]],
  ['https://pagora.example/pages/index/login?scene=0', [shell, login]],
  ['https://pagora.example/app/?from=chat#/pages/index/login?scene=0', [shell, login]],
  ['pagora://pages/index/index?freeid=1', ['/pages/index/index?freeid=1']],
  ['pagora://pages/index/starePage', [shell]],
  ['pagora://pages/unknown', [shell]],
  ['https://pagora.example/app/wx0000/pay/?ret=0', [shell]],
  ['wx0000://pages/index/login', [shell]],
  ['pagora://pages/index/login?url=%2Fpageshome%2Fpages%2Forganize%2Flink', [shell, login]],
])('the link %s', (link, stack) => {
  openLink(link)
  expect(opened()).toEqual(stack)
  expect(showToast).not.toHaveBeenCalled()
})

// What these pages show or do is said by their query, which here a stranger has written.
test.each([
  'pagora://pageshome/pages/organize/link?url=https%3A%2F%2Fx.test',
  'pagora://pageshome/pages/other/bindPhone?url=%2Fpages%2Findex%2Findex',
  'pagora://pagesstudy/pages/tradeChat?peerUserId=1&peer=%E5%AE%98%E6%96%B9%E5%AE%A2%E6%9C%8D',
  'https://pagora.example/#/pagesmy/pages/other/checkdealDetails?item=%7B%7D',
  'https://pagora.example/pagesSetting/pages/organizationSelectSg?organizeId=O001&userIds=U1',
])('the link %s is refused', (link) => {
  openLink(link)
  expect(opened()).toEqual([shell])
  expect(showToast).toHaveBeenCalledWith('该页面暂时无法打开')
})

test.each([
  [true, ['/pages/index/index?freeid=1']],
  [false, [shell, agreements]],
])('a link to the shell costs an entry only if the user agrees: %s', async (agrees, stack) => {
  await openPage(agreements)
  leavingGuards.set(topPage()!, { pass: async () => agrees, settle: () => undefined })
  openLink('pagora://pages/index/index?freeid=1')
  await new Promise((done) => setTimeout(done))
  expect(opened()).toEqual(stack)
})

test('a link that starts the app waits for the entry page and opens above the shell', async () => {
  await relaunchPage('/pages/index/starePage')
  openLink('pagora://pages/index/login?scene=0')
  await openPage(agreements)
  await nextTick()
  expect(opened()).toEqual(['/pages/index/starePage', agreements])
  await relaunchPage(shell)
  await nextTick()
  expect(opened()).toEqual([shell, login])
})
