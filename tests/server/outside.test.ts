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
  expect(text.includes('<a ')).toBe(isTrusted)
})

test('what the platform has saved is not handed out', async () => {
  const config = await resolveConfig({}, 'serve')
  const mayRead = (file: string) =>
    isFileLoadingAllowed(config as never, `${process.cwd()}/${file}`)
  expect(['index.html', '.data/platform.json', '.env'].map(mayRead)).toEqual([true, false, false])
})
