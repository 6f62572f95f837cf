import { spawn, type ChildProcess } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test } from 'vitest'

const data = mkdtempSync(join(tmpdir(), 'morvane-data-'))
let started: ChildProcess | undefined

afterEach(() => {
  started?.kill('SIGKILL')
  rmSync(data, { recursive: true, force: true })
})

/** What `npm start` runs; answers the address that it prints. */
function start(): Promise<string> {
  const { VITEST: _, NODE_ENV: __, ...env } = process.env
  const server = spawn(process.execPath, ['scripts/start.mjs'], {
    env: { ...env, PLATFORM_DATA: data },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  started = server
  return new Promise((resolve) =>
    server.stdout.once('data', (text) => resolve(String(text).trim())),
  )
}

const stop = () =>
  new Promise((resolve) => {
    started!.once('exit', resolve)
    started!.kill('SIGINT')
  })

test('one address serves the app and a platform that remembers', async () => {
  const first = await start()
  expect(first).toMatch(/^http:\/\/localhost:\d+\/$/)
  expect(await (await fetch(first)).text()).toContain('<div id="app">')
  const { data: authorityToken } = await (await fetch(`${first}api/access_token`)).json()
  expect(await stop()).toBe(0)

  const next = await start()
  const answer = await fetch(`${next}api/user/levelDetails`, { headers: { authorityToken } })
  expect(await answer.json()).toMatchObject({ code: 0 })
})
