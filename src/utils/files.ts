import { copy, download, openOutside } from '@/kit/device'
import { showLoading, showToast } from '@/kit/dialogs'
import { lateForTap } from '@/kit/late'
import { decoded } from '@/kit/webAddress'
import { mapService } from './request/environment'

/** Texts to the clipboard, documents and pictures to the phone. */

/** Answers whether the text is on the clipboard; the user is told, with "" only where it isn't. */
export async function copyText(text: string, copied = '内容已复制'): Promise<boolean> {
  const isCopied = await copy(text)
  showToast(isCopied ? copied : '复制失败，请手动复制')
  return isCopied
}

const DOCUMENTS = ['doc', 'xls', 'ppt', 'pdf', 'docx', 'xlsx', 'pptx']

export const extractImageNameFromUrl = (address: string): string | undefined =>
  /\/([^/]+)$/.exec(address)?.[1]

/** What the user reads while a document comes, and when it doesn't. */
interface Words {
  notice?: string
  failed?: string
}

/** Opens a document of the platform; any other address opens outside the app. */
export async function downloadFile(address: string, words: Words = {}): Promise<void> {
  if (/^https?:/i.test(address) && isDocument(address)) await openDocument(address, words)
  else openOutside(address)
}

/** Phones don't show one inside a page. */
export const isDocument = (path: string): boolean => DOCUMENTS.includes(endingOf(path))

const endingOf = (address: string) => address.split('.').at(-1)!.toLowerCase()

/** Hands a document over to the phone, from whose downloads it opens; answers whether it came. */
export async function openDocument(
  address: string,
  { notice = '加载中', failed = '文件加载失败，请重试' }: Words = {},
): Promise<boolean> {
  const hide = showLoading(notice)
  try {
    const answer = await fetch(address)
    if (!answer.ok) throw new Error(String(answer.status))
    const content = await answer.blob()
    hide()
    const file = URL.createObjectURL(content)
    download(file, documentName(address, content.type))
    setTimeout(() => URL.revokeObjectURL(file), 60_000)
    return true
  } catch (error) {
    console.warn('document not loaded', error)
    hide()
    showToast(failed, { mask: true })
    return false
  }
}

/** Without an ending the phone would not know what opens it. */
function documentName(address: string, type: string): string {
  const name = decoded(extractImageNameFromUrl(address.replace(/[?#].*/, '')) ?? 'file')
  if (isDocument(name) || !type.startsWith('application/pdf')) return name
  return `${name}.pdf`
}

/** A browser saves pictures without a permission of its own. */
export const isAuthWritePhotosAlbum = async (): Promise<boolean> => true

/** Saves pictures, by their local paths or addresses, to the phone's album. */
export async function saveImage(path: string | string[]): Promise<boolean> {
  const media = await lateForTap(() => import('@/kit/media'))
  if (!media) return false
  const outcome = await media.saveImageToAlbum(path)
  if (outcome !== 'refused') showToast(outcome === 'saved' ? '保存成功' : '保存失败')
  return outcome === 'saved'
}
export const downloadImg = saveImage

// The web edition

export function h5SaveImage(address: string): void {
  download(address, extractImageNameFromUrl(address) ?? '')
}

export const isWeixin = (): boolean => /MicroMessenger/i.test(navigator.userAgent)

/** Leaves for the map service's page that marks a place. */
export function openMapNavigation(
  latitude: number | string,
  longitude: number | string,
  title: string,
  address: string,
): void {
  const marker = `coord:${latitude},${longitude};title:${title};addr:${address}`
  const query = new URLSearchParams({ marker, referer: 'Vellmoor' })
  location.href = `${mapService.url}/uri/v1/marker?${query}`
}
