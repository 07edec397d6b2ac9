import { randomUUID } from 'node:crypto'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import type { Browser, Page } from '@playwright/test'
import { allowOddAnswers, answering, oddAnswers, type OddAnswers } from '../e2e/answers'
import { fill, located, openApp, phone, settle, tap, watch } from '../e2e/screen'
import type { LocalServer } from '../server/index'

const help = `npm run look -- "<address>" [options]

  The address is a page's route with its query: "/pages/index/login?scene=0"

  --as reader|keeper|PHONE    logged in (else logged out)
  --nowhere                   the phone does not tell where it is (else in the middle of the demonstration city)
  --storage key=json          a value in storage before the app starts; may be repeated
  --answers KIND              every request is answered with
${Object.entries(oddAnswers)
  .map(([kind, meaning]) => `      ${kind.padEnd(24)}${meaning}`)
  .join('\n')}
  --out file.png              where to save (else a temporary folder)
  --full                      the whole scrolled page
  --port 5201                 a running server to use instead of the one that starts by itself
  --width 390 --height 844

  These are done in the given order, then the picture is taken:
  --tap "立即借阅"             taps what carries this text, label or placeholder
  --fill "请输入手机号=13800000001"
  --back                      the browser's way back
  --scroll 600                scrolls the page by so many px
  --wait 1000                 waits so many milliseconds
  --shot file.png             takes a picture on the way`

const text = { type: 'string' } as const
const texts = { type: 'string', multiple: true } as const
const yes = { type: 'boolean' } as const

function readCommand(args: string[]) {
  return parseArgs({
    allowPositionals: true,
    tokens: true,
    args,
    options: {
      help: yes,
      as: text,
      nowhere: yes,
      storage: texts,
      answers: text,
      out: text,
      full: yes,
      port: text,
      width: { ...text, default: '390' },
      height: { ...text, default: '844' },
      tap: texts,
      fill: texts,
      back: { ...yes, multiple: true },
      scroll: texts,
      wait: texts,
      shot: texts,
    },
  })
}

function split(pair: string): [name: string, value: string] {
  const at = pair.indexOf('=')
  if (at < 0) throw new Error(`"${pair}" should have the form name=value`)
  return [pair.slice(0, at), pair.slice(at + 1)]
}

function valueOf(json: string): unknown {
  try {
    return JSON.parse(json)
  } catch {
    return json
  }
}

/** Keeps other people's work on the app away from a page: only styles that arrive late may change it. */
function keepStill(page: Page) {
  return page.routeWebSocket(/token=/, (socket) => {
    socket.connectToServer().onMessage((message) => {
      const isEdit = /"type":"update"|"triggeredBy"/.test(String(message))
      if (!isEdit || String(message).includes('__uno')) socket.send(message)
    })
  })
}

async function storageOf(page: Page, app: string, as: string): Promise<Record<string, unknown>> {
  const answer = await page.request.get(`${app}/desk/login`, { params: { as } })
  const record = await answer.json()
  if (!record.token) throw new Error(`Nobody can log in as "${as}": ${record.resultDes ?? answer.status()}`)
  return record
}

const scrollerOf = (page: Page) => page.locator('[data-top] .page-scroller')

/** Carries out one `npm run look`. */
export async function takePictures(
  { folder, args }: { folder: string; args: string[] },
  sharedApp: string,
  records: Map<string, LocalServer>,
  browser?: Browser,
) {
  const pictures: string[] = []
  const faults = new Set<string>()
  const result = (error?: string) => ({ pictures, faults: [...faults], error })

  let command: ReturnType<typeof readCommand>
  try {
    command = readCommand(args)
  } catch (error) {
    return result(`${(error as Error).message}\n\n${help}`)
  }
  const { values, positionals, tokens } = command
  const [address] = positionals
  if (values.help || !address) return result(help)
  const answers = values.answers as OddAnswers | undefined
  if (answers && !(answers in oddAnswers)) return result(`There are no answers "${answers}".\n\n${help}`)
  if (!browser)
    return result('No Chromium on PATH: `npm test` installs one, the setting CHROMIUM_PATH names another.')

  const viewport = { width: Number(values.width), height: Number(values.height) }
  const app = values.port ? `http://127.0.0.1:${values.port}` : sharedApp
  const id = randomUUID().slice(0, 8)
  if (!values.port)
    try {
      const { createLocalServer } = await import('../server/index')
      records.set(id, createLocalServer({ log: false }))
    } catch (error) {
      faults.add(`The local server does not start as it stands; its last working state answers.\n${error}`)
    }
  const page = await browser.newPage({ ...phone, ...(!values.nowhere && located), viewport })
  watch(page, (fault) => faults.add(fault))

  async function takePicture(path: string) {
    await page.screenshot({ path })
    pictures.push(path)
  }

  const steps: Record<string, (value: string) => Promise<unknown>> = {
    tap: (value) => tap(page, value),
    fill: (value) => fill(page, ...split(value)),
    back: () => page.goBack(),
    scroll: (value) => scrollerOf(page).evaluate((element, by) => element.scrollBy(0, by), Number(value)),
    wait: (value) => page.waitForTimeout(Number(value)),
    shot: (value) => takePicture(resolve(folder, value)),
  }

  try {
    await page.context().addCookies([{ name: 'look', value: id, url: app }])
    await keepStill(page)
    await allowOddAnswers(page.context())
    const given = (values.storage ?? []).map(split).map(([key, json]) => [key, valueOf(json)])
    const login = values.as ? await storageOf(page, app, values.as) : {}
    await openApp(page, app, address, { ...login, ...Object.fromEntries(given), ...answering(answers) })

    for (const token of tokens) {
      const step = token.kind === 'option' && steps[token.name]
      if (!step) continue
      await step(token.value ?? '')
      await settle(page)
    }
    if (values.full) {
      const height = await scrollerOf(page).evaluate((element) => element.scrollHeight)
      await page.setViewportSize({ ...viewport, height: Math.min(Math.max(height, viewport.height), 8000) })
      await settle(page)
    }
    await takePicture(
      values.out ? resolve(folder, values.out) : join(mkdtempSync(join(tmpdir(), 'pagora-')), 'look.png'),
    )
    return result()
  } catch (error) {
    return result((error as Error).message)
  } finally {
    await page.close()
    await records.get(id)?.close()
    records.delete(id)
  }
}
