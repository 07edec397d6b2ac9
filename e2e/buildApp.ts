import { createHash } from 'node:crypto'
import { existsSync, readdirSync, renameSync, rmSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))
const cache = join(root, 'node_modules/.cache/pagora/apps')
const parts = [
  'src',
  'public',
  'e2e/app',
  'index.html',
  'vite.config.ts',
  'uno.config.ts',
  'package-lock.json',
]

/** Changes with every file that the app is made of. */
function digest() {
  const hash = createHash('sha1')
  const add = (path: string) => {
    const found = statSync(join(root, path))
    if (found.isDirectory()) for (const name of readdirSync(join(root, path)).sort()) add(`${path}/${name}`)
    else hash.update(`${path} ${found.size} ${found.mtimeMs}\n`)
  }
  parts.forEach(add)
  return hash.digest('hex').slice(0, 16)
}

/** Builds the app once for all browser tests, unless it stands built already. */
export default async function buildApp() {
  const folder = join(cache, digest())
  process.env.PAGORA_TEST_APP = folder
  if (existsSync(folder)) return
  // Vue's own warnings are wanted: a component that nobody knows is a fault, not an empty place.
  process.env.NODE_ENV = 'development'
  const { build } = await import('vite')
  const draft = `${folder}-${process.pid}`
  await build({
    root,
    mode: 'test',
    logLevel: 'error',
    build: { outDir: draft, emptyOutDir: true, minify: false },
    plugins: [
      {
        name: 'playground',
        transformIndexHtml: {
          order: 'pre',
          handler: (html) => html.replace('/src/main.ts', '/e2e/app/main.ts'),
        },
      },
    ],
  })
  for (const name of existsSync(cache) ? readdirSync(cache) : []) {
    const old = Date.now() - statSync(join(cache, name)).mtimeMs > 3600_000
    if (old) rmSync(join(cache, name), { recursive: true, force: true })
  }
  if (existsSync(folder)) rmSync(draft, { recursive: true })
  else renameSync(draft, folder)
}
