import { constants, createReadStream } from 'node:fs'
import { mkdir, open, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { Readable } from 'node:stream'

/** What people upload is too large for the records. The parts of a film come in any order, each with its place. */
export interface Files {
  write: (name: string, place: number, content: Uint8Array) => Promise<void>
  /** In bytes; nothing for a file that is not there. */
  size: (name: string) => Promise<number | undefined>
  read: (name: string, first: number, last: number) => BodyInit
  remove: (name: string) => Promise<void>
}

/** Files that end with the process, for tests. */
export function filesInMemory(): Files {
  const files = new Map<string, Uint8Array<ArrayBuffer>>()
  return {
    async write(name, place, content) {
      const former = files.get(name) ?? new Uint8Array()
      const file = new Uint8Array(Math.max(former.length, place + content.length))
      file.set(former)
      file.set(content, place)
      files.set(name, file)
    },
    size: async (name) => files.get(name)?.length,
    read: (name, first, last) => files.get(name)!.slice(first, last + 1),
    remove: async (name) => void files.delete(name),
  }
}

export function filesInFolder(folder: string): Files {
  return {
    async write(name, place, content) {
      await mkdir(folder, { recursive: true })
      const file = await open(join(folder, name), constants.O_RDWR | constants.O_CREAT)
      try {
        // On a full disk a part of it is written, and only the next try says why.
        for (let done = 0; done < content.length;)
          done += (await file.write(content, done, content.length - done, place + done))
            .bytesWritten
      } finally {
        await file.close()
      }
    },
    size: (name) =>
      stat(join(folder, name)).then(
        ({ size }) => size,
        () => undefined,
      ),
    read: (name, start, end) =>
      Readable.toWeb(createReadStream(join(folder, name), { start, end })) as ReadableStream,
    remove: (name) => rm(join(folder, name), { force: true }),
  }
}

export const KEPT = { 'cache-control': 'public, max-age=3600', 'x-content-type-options': 'nosniff' }

/** The whole file, or the stretch of it that a player asks for. */
export function answerFile(
  size: number,
  type: string,
  range: string | undefined,
  read: (first: number, last: number) => BodyInit,
): Response {
  const headers = { ...KEPT, 'content-type': type, 'accept-ranges': 'bytes' }
  const [, first, last] = /^bytes=(\d+)-(\d*)$/.exec(range ?? '') ?? []
  const end = Math.min(Number(last || size - 1), size - 1)
  if (first === undefined || Number(first) > end)
    return new Response(read(0, size - 1), { headers: { ...headers, 'content-length': `${size}` } })
  return new Response(read(Number(first), end), {
    status: 206,
    headers: {
      ...headers,
      'content-length': `${end + 1 - Number(first)}`,
      'content-range': `bytes ${first}-${end}/${size}`,
    },
  })
}
