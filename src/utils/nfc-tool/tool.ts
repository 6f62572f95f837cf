import { showToast } from '@/kit/dialogs'
import { watchTags } from '@/kit/nfc'

interface Options {
  /** Gets the address on the tag, from its host on. */
  success: (text: string) => void
  fail: (reason: unknown) => void
  /** The reader has started, or there is none. */
  complete: () => void
}

const notices = { missing: '设备不支持NFC！', off: '请在系统设置中先启用NFC功能', reading: '' }

/** Reads the next tag that says something; later ones are passed over. Answers how to stop. */
export function nfcGetId({ success, fail, complete }: Options): () => void {
  const reading = new AbortController()
  let isPending = true
  const heard = (text: string | undefined) => {
    if (!isPending) return
    if (text === undefined) return fail('未读取到内容')
    isPending = false
    success(addressOf(text))
  }
  watchTags(heard, reading.signal)
    .then(
      (state) => showToast(notices[state]),
      (error) => reading.signal.aborted || fail(error),
    )
    .finally(complete)
  return () => reading.abort()
}

const addressOf = (text: string) =>
  // oxlint-disable-next-line no-control-regex
  text.replace(/[\u0000-\u001f\u007f-\u009f]/g, '').replace(/^https?:\/\//i, '')

/** Two digits a byte. */
export const byteArrayToHexString = (bytes: Iterable<number>): string =>
  Array.from(bytes, (byte) => (byte & 255).toString(16).padStart(2, '0').toUpperCase()).join('')
