/*
 * Runs the start script as a real child process on a throwaway data folder and talks to it over
 * HTTP as a browser would. A server's first line of output is what a test has to go by: the
 * address when it serves, or the reason why it doesn't. Servers that are started one after another
 * in a test share the folder, so what one has answered can be asked of the next. The hooks give a
 * test a fresh folder and kill whatever still runs before the folder is removed.
 */
import { spawn, type ChildProcess } from 'node:child_process'
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'

/** In the project, as `.data` is. */
let data: string
const started: ChildProcess[] = []

beforeEach(() => void (data = mkdtempSync(resolve('node_modules/.data-'))))
afterEach(() => {
  // splice(0) empties the list as it hands it over, so started[0] is the first server of the next
  // test again. A server that has already ended takes the signal without an error.
  for (const server of started.splice(0)) server.kill('SIGKILL')
  rmSync(data, { recursive: true, force: true })
})

/** What `npm start` runs; answers the first thing that it says. */
function start(): Promise<string> {
  // The child would otherwise inherit the marks of the test runner and could behave as under test.
  const { VITEST: _, NODE_ENV: __, ...env } = process.env
  const server = spawn(process.execPath, ['scripts/start.mjs'], {
    env: { ...env, PLATFORM_DATA: data },
    stdio: ['ignore', 'pipe', 'pipe'],
  })
  started.push(server)
  // Whichever stream speaks first settles the promise; what the other says later changes nothing.
  // Here resolve is the promise's own and hides the one of node:path.
  return new Promise((resolve) => {
    for (const said of [server.stdout, server.stderr])
      said.once('data', (text) => resolve(String(text).split('\n')[0]!))
  })
}

const end = (server: ChildProcess, signal: NodeJS.Signals) =>
  new Promise((resolve) => {
    // Listens before it signals, so the exit can't be missed. The promise holds the exit code,
    // which is null for a process that the signal itself ended: a 0 after SIGINT means that the
    // server closed down by itself.
    server.once('exit', resolve)
    server.kill(signal)
  })

test('one address serves the app and a platform that remembers what it has answered, however it ends; a second server of the folder ends', async () => {
  const first = await start()
  expect(first).toMatch(/^http:\/\/localhost:\d+\/$/)
  expect(await (await fetch(first)).text()).toContain('<div id="app">')
  const { data: authorityToken } = await (await fetch(`${first}api/access_token`)).json()
  const second = await start()
  expect(second).toContain(first)
  expect(second).toContain(`process ${started[0]!.pid}`)
  expect(await end(started[0]!, 'SIGINT')).toBe(0)

  const next = await start()
  // The token came from the first server, so code 0 shows that it outlived the restart.
  const answer = await fetch(`${next}api/user/levelDetails`, { headers: { authorityToken } })
  expect(await answer.json()).toMatchObject({ code: 0 })
  const answered = await fetch(`${next}api/mobileLogin`, {
    method: 'POST',
    headers: { authorityToken, 'content-type': 'application/x-www-form-urlencoded' },
    body: 'mobile=13800000001&code=1234',
  })
  const { token } = (await answered.json()).data
  // SIGKILL leaves no moment for saving at the end: the login answered just before must already be
  // on the disk.
  await end(started.at(-1)!, 'SIGKILL')
  const last = await start()
  const me = await fetch(`${last}api/user/my`, { headers: { authorityToken: token } })
  expect((await me.json()).data).toMatchObject({ nickName: '林小满' })
})

test('records that can’t be read are kept, what people upload is no script, and nobody opens an editor here', async () => {
  // Cut off in mid-array, and written before the start, so that the server meets it when it first
  // reads its records.
  writeFileSync(join(data, 'platform.json'), '{"rows":{"people":[')
  const address = await start()
  const { data: authorityToken } = await (await fetch(`${address}api/access_token`)).json()
  const kept = readdirSync(data).find((name) => name.includes('damaged'))!
  expect(readFileSync(join(data, kept), 'utf8')).toBe('{"rows":{"people":[')

  const body = new FormData()
  const script = 'export default import.meta.glob("./*")'
  body.append('file', new Blob([script], { type: 'image/png' }), 'tea.png')
  const headers = { authorityToken }
  await fetch(`${address}api/upload`, { method: 'POST', headers, body })
  const [file] = readdirSync(join(data, 'films'))
  for (const query of ['', '?import', '?raw'])
    expect((await fetch(`${address}@fs${data}/films/${file}${query}`)).status).toBe(403)
  expect((await fetch(`${address}__open-in-editor`)).status).toBe(404)
})
