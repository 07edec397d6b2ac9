// `npm start`: the app with the local server on one address.
import { parseArgs } from 'node:util'
import { preparePackages, root } from './packages.js'

const usage = 'npm start [-- --port 5170] [--host]      --host opens it for phones on the same network'

function readCommand() {
  try {
    const { values } = parseArgs({
      options: {
        port: { type: 'string', default: process.env.PORT ?? '5170' },
        host: { type: 'boolean', default: false },
      },
    })
    return values
  } catch (error) {
    console.error(`${error instanceof Error ? error.message : error}\n\n${usage}`)
    process.exit(1)
  }
}

const { port, host } = readCommand()
await preparePackages()

// Where it says "production", Vite would leave out what the app has for a desk only.
process.env.NODE_ENV = 'development'
const { createServer } = await import('vite')
try {
  const app = await createServer({
    root,
    clearScreen: false,
    server: { port: Number(port), strictPort: true, host: host ? true : 'localhost' },
  })
  await app.listen()
  const { local, network } = app.resolvedUrls
  const { createLocalServer, loginHints } = await app.ssrLoadModule('/server/index.ts')
  console.log(`\n  Pagora    ${local[0]}`)
  for (const address of network) console.log(`            ${address}`)
  console.log('\n  Log in with one of these phone numbers; the code appears on the page and here.')
  for (const { who, mobile } of loginHints(createLocalServer({ log: false }).db))
    console.log(`            ${mobile}  ${who}`)
  console.log()
} catch (error) {
  const text = error instanceof Error ? error.message : String(error)
  const taken = text.includes('already in use')
  console.error(
    taken
      ? `Port ${port} is taken. Does Pagora run already? Another port: npm start -- --port ${Number(port) + 1}`
      : `Pagora could not start: ${text}`,
  )
  process.exit(1)
}
