import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'
import type { Platform } from '../platform'
import { refuse, table } from '../table'

export interface Upload {
  /** Nobody can guess it, since whoever knows it gets the file. */
  id: Loose
  type: string
  /** As base64, where it was kept with the records: others wait while a large one is written again. */
  content?: string
}

export const uploads = table<Upload>('uploads')

/** Keeps a file while it arrives; what does not arrive whole, or is larger than so many MB, leaves nothing. */
export async function keepUpload(
  { files, rows }: Platform,
  type: string,
  content: Iterable<Uint8Array> | AsyncIterable<Uint8Array>,
  largest = Infinity,
): Promise<string> {
  const id = crypto.randomUUID()
  let size = 0
  try {
    for await (const part of content) {
      if (size + part.length > largest * 1_048_576) refuse(`文件不能超过${largest}MB`)
      await files.write(id, size, part)
      size += part.length
    }
    if (!size) refuse('请选择要上传的文件')
  } catch (error) {
    await files.remove(id)
    throw error
  }
  rows(uploads).push({ id, type })
  return id
}

/** The uploaded file itself. */
export async function readUpload({ rows, files }: Platform, id: unknown) {
  const upload = rows(uploads).find((each) => same(each.id, id as Loose))
  if (!upload) return undefined
  const { type, content } = upload
  if (content !== undefined) {
    const file = Buffer.from(content, 'base64')
    const read = (first: number, last: number): BodyInit =>
      new Uint8Array(file.subarray(first, last + 1))
    return { type, size: file.length, read }
  }
  const size = await files.size(String(upload.id))
  const read = (first: number, last: number) => files.read(String(upload.id), first, last)
  return size ? { type, size, read } : undefined
}

/** Deletes the uploads that these former records have named, but for those that others name as well. */
export function dropFiles(platform: Platform, gone: object[]): void {
  if (!gone.length) return
  const all = platform.rows(uploads)
  const text = JSON.stringify(gone)
  const named = all.filter(({ id }) => text.includes(`/upload/${id}.`))
  if (!named.length) return
  const { [uploads.name]: _, ...others } = platform.state().rows
  const left = JSON.stringify(others)
  for (const upload of named.filter(({ id }) => !left.includes(String(id)))) {
    all.splice(all.indexOf(upload), 1)
    platform.files
      .remove(String(upload.id))
      .catch((error) => console.error('stand-in server: a file could not be deleted', error))
  }
}
