/** Reads the tags that are held to the phone, where its browser can. */

interface TagRecord {
  data?: DataView
}
interface Reader extends EventTarget {
  scan: (options: { signal: AbortSignal }) => Promise<void>
}
type ReaderKind = new () => Reader

/** The reader looks for tags, is switched off, or the phone has none. */
export type ReaderState = 'reading' | 'off' | 'missing'

/**
 * Tells what the first record of each tag says until `signal` ends it; nothing of a tag without any.
 * On a computer, which has no reader, a pasted text counts as a tag.
 */
export async function watchTags(
  heard: (text: string | undefined) => void,
  signal: AbortSignal,
): Promise<ReaderState> {
  const Kind = (globalThis as { NDEFReader?: ReaderKind }).NDEFReader
  if (!Kind) {
    const pasted = ({ clipboardData }: ClipboardEvent) => heard(clipboardData?.getData('text'))
    document.addEventListener('paste', pasted, { signal })
    return 'missing'
  }
  const reader = new Kind()
  reader.addEventListener(
    'reading',
    (event) => {
      const [record] = (event as Event & { message: { records: TagRecord[] } }).message.records
      heard(record?.data && new TextDecoder().decode(record.data))
    },
    { signal },
  )
  reader.addEventListener('readingerror', () => heard(undefined), { signal })
  try {
    await reader.scan({ signal })
    return 'reading'
  } catch (error) {
    const { name } = error as Error
    if (name === 'NotSupportedError') return 'missing'
    if (name === 'NotReadableError') return 'off'
    throw error
  }
}
