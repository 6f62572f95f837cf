/*
 * Fetches the platform's pages under /outside and reads the HTML that comes back, and asks Vite
 * which files of the project its server may hand out. The address, the signed-in customer and the
 * file name vary; what is checked is the link, the code or the permission that results.
 */
import { isFileLoadingAllowed, resolveConfig } from 'vite'
import { expect, test } from 'vitest'
import { ask } from './client'

test.each([
  ['http://localhost:5173/#/pages/index/index', true],
  ['javascript://localhost/%0aalert(1)', false],
  ['http://localhost.evil.test/', false],
  ['no address', true],
])('the sign-in page leads back to %s: %s', async (address, isTrusted) => {
  const { platform } = ask()
  const asked = `http://127.0.0.1/outside/authorize?redirect_uri=${encodeURIComponent(address)}`
  const text = await (await platform.fetch(new Request(asked))).text()
  expect(text.includes('<a href="http://localhost')).toBe(isTrusted)
  // Looks for a link of whatever kind, as a refused address must leave the page without one; the
  // check above alone would also pass with a link to that address.
  expect(text.includes('<a ')).toBe(isTrusted)
})

test('nobody finds the account of another browser by counting', async () => {
  const { platform } = ask()
  const page = await platform.fetch(new Request('http://127.0.0.1/outside/authorize'))
  expect(await page.text()).toMatch(/code=web-[\da-f-]{36}\./)
})

test('what the platform has saved is not handed out', async () => {
  const config = await resolveConfig({}, 'serve')
  const mayRead = (file: string) =>
    isFileLoadingAllowed(config as never, `${process.cwd()}/${file}`)
  expect(['index.html', '.data/platform.json', '.env'].map(mayRead)).toEqual([true, false, false])
})

test('a link to try leads to an order of whoever taps, and is not there for who has none', async () => {
  // Takes the order's id out of the link and reads that order as the same customer; without a link
  // the id is undefined and nothing is read.
  const orderOf = async (uid: number) => {
    const { platform, read } = ask(uid)
    const more = new Request('http://127.0.0.1/outside/module/more?token=known')
    const text = await (await platform.fetch(more)).text()
    const id = /virtuallyDetail\/index\?id=(\d+)/.exec(text)?.[1]
    return id && (await read('/api/order/detail', { id })).code
  }
  expect([await orderOf(1001), await orderOf(1003), await orderOf(1002)]).toEqual([0, 0, undefined])
})
