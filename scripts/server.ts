// `npm run server`: the local server alone, for an app on a phone. It serves the built app too, when there is one.
import { existsSync } from 'node:fs'
import { networkInterfaces } from 'node:os'
import { parseArgs } from 'node:util'
import { createLocalServer, loginHints } from '../server/index'

const { values } = parseArgs({
  args: process.argv.slice(3),
  options: { port: { type: 'string', default: process.env.PORT ?? '5180' }, host: { type: 'boolean' } },
})
const port = Number(values.port)

const server = createLocalServer({ dist: existsSync('dist/index.html') ? 'dist' : undefined })
const origin = await server
  .listen(port, values.host ? '0.0.0.0' : '127.0.0.1')
  .catch((error: NodeJS.ErrnoException) => {
    throw error.code === 'EADDRINUSE'
      ? new Error(`Port ${port} is taken; another one: npm run server -- --port ${port + 1}`)
      : error
  })

// Port 0 stands for any free one.
const actualPort = new URL(origin).port
console.log(`\n  Local server    http://localhost:${actualPort}`)
if (values.host)
  for (const { family, internal, address } of Object.values(networkInterfaces()).flatMap((all) => all ?? []))
    if (family === 'IPv4' && !internal) console.log(`                  http://${address}:${actualPort}`)
console.log('\n  Log in with one of these phone numbers; the code appears here.')
for (const { who, mobile } of loginHints(server.db)) console.log(`                  ${mobile}  ${who}`)
console.log()
