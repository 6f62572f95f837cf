import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'
import type { Platform } from '../platform'
import { table } from '../table'

export interface Upload {
  /** Nobody can guess it, since whoever knows it gets the file. */
  id: Loose
  type: string
  /** As base64, where it was kept with the records: others wait while a large one is written again. */
  content?: string
}

export const uploads = table<Upload>('uploads')

export async function keepUpload(platform: Platform, type: string, file: Blob): Promise<string> {
  const id = crypto.randomUUID()
  await platform.files.write(id, 0, new Uint8Array(await file.arrayBuffer()))
  platform.rows(uploads).push({ id, type })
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
