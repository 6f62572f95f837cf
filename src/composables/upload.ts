import { computed, onScopeDispose, ref } from 'vue'
import { dialogs, showLoading, showModal, showToast } from '@/kit/dialogs'
import { chooseImage, type ChosenFile } from '@/kit/media'
import { thisPage } from '@/kit/page'
import { topPage, type Page } from '@/kit/pages'
import { uploadFile, wordsOf } from '@/utils/request'
import { countChosen, whileSending } from './chosenFiles'

export interface Upload {
  id: number
  /** On this phone; a file that the server had before has none. */
  file?: ChosenFile
  /** The server's address; empty until the file is there. */
  src: string
  /** The share that is sent, from 0 to 1. */
  progress: number
  hasFailed: boolean
}

let lastId = 0
const upload = (file?: ChosenFile, src = ''): Upload => ({
  id: ++lastId,
  file,
  src,
  progress: 0,
  hasFailed: false,
})

const send = ({ path, name }: ChosenFile, onProgress?: (share: number) => void) =>
  uploadFile('/api/upload', path, { fileName: name, onProgress })

/** Files on their way to the server, in the order in which they were chosen. Forms wait for them. */
export function useUploads() {
  const uploads = ref<Upload[]>([])
  /** The server's addresses of those that are there. */
  const addresses = computed(() => uploads.value.flatMap(({ src }) => src || []))
  onScopeDispose(countChosen(thisPage(), () => uploads.value))

  async function start(upload: Upload): Promise<void> {
    Object.assign(upload, { progress: 0, hasFailed: false })
    const reply = await send(upload.file!, (share) => (upload.progress = share))
    if (reply.ok) upload.src = reply.data.src
    else upload.hasFailed = true
  }

  async function add(files: ChosenFile[]): Promise<void> {
    const count = uploads.value.length
    uploads.value.push(...files.map((file) => upload(file)))
    await Promise.all(uploads.value.slice(count).map(start))
  }

  function remove(upload: Upload): void {
    uploads.value.splice(uploads.value.indexOf(upload), 1)
  }

  /** Puts one at another's place. */
  function move(from: number, to: number): void {
    uploads.value.splice(to, 0, ...uploads.value.splice(from, 1))
  }

  /** Takes these for the files that are there already; what is under way goes on. */
  function hold(known: string[]): void {
    const others = uploads.value.filter(({ src }) => !src)
    uploads.value = [...known.map((src) => upload(undefined, src)), ...others]
  }

  return { uploads, addresses, add, retry: start, remove, move, hold }
}

/**
 * Asks whether a file that did not arrive is tried again. Who lets it go knows that it is missing; who
 * has left the page is only told. The question says it all: a toast would lie over it.
 */
export async function triesAgain(
  page: Page | undefined,
  reason = '请检查网络后重试',
): Promise<boolean> {
  if (page !== topPage()) return showToast('文件上传失败')
  dialogs.notice = undefined
  const { confirm } = await showModal({
    title: '文件上传失败',
    content: reason,
    cancelText: '放弃',
    confirmText: '重试',
  })
  return confirm
}

/**
 * Uploads files while the loading indicator shows. Answers the addresses in their order, without those
 * that did not arrive and that the user has let go.
 */
export async function uploadFiles(files: ChosenFile[], notice = '上传中'): Promise<string[]> {
  const page = topPage()
  const addresses = new Map<ChosenFile, string>()
  let reason = ''
  const sendOne = async (file: ChosenFile) => {
    const reply = await send(file)
    if (reply.ok) addresses.set(file, reply.data.src)
    else reason = wordsOf(reply)
  }
  return whileSending(page, async () => {
    while (addresses.size < files.length) {
      const hide = showLoading(notice)
      await Promise.all(files.filter((file) => !addresses.has(file)).map(sendOne))
      hide()
      if (addresses.size < files.length && !(await triesAgain(page, reason))) break
    }
    return files.flatMap((file) => addresses.get(file) ?? [])
  })
}

/** Lets the user choose pictures and uploads them. */
export const uploadPictures = ({ count = 1, notice = '上传中' } = {}): Promise<string[]> =>
  whileSending(topPage(), async () => uploadFiles(await chooseImage({ count }), notice))
