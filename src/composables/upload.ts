import { computed, ref } from 'vue'
import { showLoading, showToast } from '@/kit/dialogs'
import { chooseImage, type ChosenFile } from '@/kit/media'
import { uploadFile } from '@/utils/request'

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

/** Files on their way to the server, in the order in which they were chosen. */
export function useUploads() {
  const uploads = ref<Upload[]>([])
  const isUploading = computed(() => uploads.value.some(({ src, hasFailed }) => !src && !hasFailed))
  /** The server's addresses of those that are there. */
  const addresses = computed(() => uploads.value.flatMap(({ src }) => src || []))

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

  return { uploads, isUploading, addresses, add, retry: start, remove, move, hold }
}

/**
 * Uploads files while the loading indicator shows. Answers the addresses of those that arrived, in
 * their order.
 */
export async function uploadFiles(files: ChosenFile[], notice = '上传中'): Promise<string[]> {
  if (!files.length) return []
  const hide = showLoading(notice)
  const replies = await Promise.all(files.map((file) => send(file)))
  hide()
  // The request road keeps silent about a call that got no answer.
  if (replies.some((reply) => !reply.ok && reply.code < 0)) showToast('文件上传失败')
  return replies.flatMap((reply) => (reply.ok ? reply.data.src : []))
}

/** Lets the user choose pictures and uploads them. */
export const uploadPictures = async ({ count = 1, notice = '上传中' } = {}): Promise<string[]> =>
  uploadFiles(await chooseImage({ count }), notice)
