/** `npm start`: the app and the stand-in platform server in one process, at one address. */
import { fileURLToPath } from 'node:url'
import { parseArgs } from 'node:util'
import { install } from './install.mjs'
import { beOnlyOne } from './onlyOne.mjs'

const { port } = parseArgs({ options: { port: { type: 'string' } } }).values
process.chdir(fileURLToPath(new URL('..', import.meta.url)))
const tellOthers = await beOnlyOne(process.env.PLATFORM_DATA ?? '.data')
install()
const { createServer } = await import('vite')
const server = await createServer({
  logLevel: 'warn',
  clearScreen: false,
  server: port ? { port: Number(port) } : {},
})
await server.listen()
const address = `http://localhost:${server.httpServer.address().port}/`
tellOthers(address)
console.log(address)
for (const nearby of server.resolvedUrls.network)
  console.log(`${nearby} for phones in the same network`)

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
  process.on(signal, async () => {
    // A page that is still open must not keep the server from ending.
    setTimeout(() => process.exit(), 2000).unref()
    await server.close()
    process.exit()
  })
}
