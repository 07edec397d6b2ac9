import { spawnSync } from 'node:child_process'
import { accessSync, constants, existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

function onPath() {
  const endings = process.platform === 'win32' ? ['.exe'] : ['']
  for (const folder of (process.env.PATH ?? '').split(delimiter)) {
    for (const name of names) {
      for (const ending of endings) {
        const file = join(folder, name + ending)
        try {
          accessSync(file, constants.X_OK)
          return file
        } catch {
          // Not in this folder.
        }
      }
    }
  }
}

/**
 * The browser for tests and pictures: the setting CHROMIUM_PATH, else one on PATH, else the one that Playwright
 * has installed for itself.
 * @returns {Promise<string | undefined>}
 */
export async function findChromium() {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH
  const found = onPath()
  if (found) return found
  const { chromium } = await import('@playwright/test')
  const own = chromium.executablePath()
  return existsSync(own) ? own : undefined
}

/** @param {string} command @param {string[]} options */
const run = (command, ...options) =>
  spawnSync(command, options, { stdio: ['ignore', 'ignore', 'inherit'], shell: process.platform === 'win32' })

function hasChineseFont() {
  if (process.platform !== 'linux') return true
  const { stdout } = spawnSync('fc-list', [':lang=zh', 'family'], { encoding: 'utf8' })
  return !!stdout?.trim()
}

/**
 * Installs Chromium and Chinese letters where they are missing: from the system's packages, else through the
 * browser tool's own installer.
 * @returns {Promise<string | undefined>} the browser, if there is one now
 */
export async function prepareChromium() {
  const found = await findChromium()
  const missing = [...(found ? [] : ['chromium']), ...(hasChineseFont() ? [] : ['fonts-noto-cjk'])]
  if (!missing.length) return found
  console.log(`Installing ${missing.join(' and ')} …`)
  const mayInstall = process.getuid?.() === 0 && run('apt-get', '--version').status === 0
  if (mayInstall) {
    run('apt-get', 'update', '-q')
    run('apt-get', 'install', '-qy', '--no-install-recommends', ...missing)
  }
  if (!(await findChromium())) run('npx', 'playwright', 'install', 'chromium')
  if (!hasChineseFont()) console.log('No Chinese font is installed: pictures will lack their letters.')
  return findChromium()
}
