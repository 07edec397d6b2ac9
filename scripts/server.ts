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
await server.listen(port, values.host ? '0.0.0.0' : '127.0.0.1').catch((error: NodeJS.ErrnoException) => {
  throw error.code === 'EADDRINUSE'
    ? new Error(`Port ${port} is taken; another one: npm run server -- --port ${port + 1}`)
    : error
})

console.log(`\n  Local server    http://localhost:${port}`)
if (values.host)
  for (const { family, internal, address } of Object.values(networkInterfaces()).flatMap((all) => all ?? []))
    if (family === 'IPv4' && !internal) console.log(`                  http://${address}:${port}`)
console.log('\n  Log in with one of these phone numbers; the code appears here.')
for (const { who, mobile } of loginHints(server.db)) console.log(`                  ${mobile}  ${who}`)
console.log()
