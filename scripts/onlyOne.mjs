import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { readFileSync, rmSync, writeFileSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'

/**
 * Two servers that keep their records in one folder would erase each other's. The first one holds a
 * socket, which ends with its process, however that ends. Answers how to tell the others where it runs;
 * those are told, and end.
 */
export async function beOnlyOne(folder) {
  const name = `morvane-${createHash('sha256').update(resolve(folder)).digest('hex').slice(0, 16)}`
  const note = join(tmpdir(), `${name}.txt`)
  const socket = process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), name)
  if (!(await holds(socket))) {
    if (await isHeld(socket)) {
      console.error(readFileSync(note, 'utf8'))
      process.exit(1)
    }
    // Its process was killed.
    rmSync(socket, { force: true })
    await holds(socket)
  }
  const { pid } = process
  const tell = (place) =>
    writeFileSync(note, `The server already runs${place}, as process ${pid}. End that one first.`)
  tell('')
  return (address) => tell(` at ${address}`)
}

async function holds(socket) {
  const server = createServer((other) => other.destroy()).listen(socket)
  try {
    await once(server, 'listening')
    server.unref()
    return true
  } catch {
    return false
  }
}

async function isHeld(socket) {
  const other = connect(socket)
  try {
    await once(other, 'connect')
    return true
  } catch {
    return false
  } finally {
    other.destroy()
  }
}
