// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { pageStack, relaunchPage } from '@/runtime/pages'
import { addressOf, registerPages } from '@/runtime/routeTable'
import { openLink } from './openLink'

const page = async () => ({ default: {} })
registerPages({ 'pages/index/starePage': page, 'pages/index/index': page, 'pages/index/login': page })
vi.spyOn(history, 'go').mockImplementation(() => {})

const shell = '/pages/index/index'
const login = '/pages/index/login?scene=0'
const opened = () => pageStack.map(({ route, query }) => addressOf(route, query))

beforeEach(() => relaunchPage(shell))

test.each([
  ['pagora://pages/index/login?scene=0', [shell, login]],
  ['https://pagora.example/pages/index/login?scene=0', [shell, login]],
  ['https://pagora.example/app/?from=chat#/pages/index/login?scene=0', [shell, login]],
  ['pagora://pages/index/index', [shell]],
  ['pagora://pages/index/starePage', [shell]],
  ['pagora://pages/unknown', [shell]],
  ['https://pagora.example/app/wx0000/pay/?ret=0', [shell]],
  ['wx0000://pages/index/login', [shell]],
])('the link %s', (link, stack) => {
  openLink(link)
  expect(opened()).toEqual(stack)
})

test('a link that starts the app waits for the entry page and opens above the shell', async () => {
  await relaunchPage('/pages/index/starePage')
  openLink('pagora://pages/index/login?scene=0')
  await nextTick()
  expect(opened()).toEqual(['/pages/index/starePage'])
  await relaunchPage(shell)
  await nextTick()
  expect(opened()).toEqual([shell, login])
})
