import { shallowRef } from 'vue'
import { whileChoosing } from './foreground'
import { late } from './late'
import { readAddress } from './pageAddress'
import { pageRow } from './routes'
import { isWebAddress } from './webAddress'

/** What a code says. */
export interface ScannedCode {
  text: string
  /** The page of the app that it opens, with its query: "merchant/scanPay?scene=7"; empty for other codes. */
  path: string
}

/** The open scanner, told what it has read, or nothing when the user turned back. */
export const openScanner = shallowRef<{ settle: (text?: string) => void }>()

/** Reads a printed code with the camera, out of a picture or as it is typed; nothing when the user turned back. */
export async function scanCode(): Promise<ScannedCode | undefined> {
  openScanner.value?.settle()
  const read = () =>
    new Promise<string | undefined>((resolve) => {
      openScanner.value = {
        settle(text) {
          openScanner.value = undefined
          resolve(text)
        },
      }
    })
  const text = await whileChoosing(read)
  return text ? { text, path: pathOf(text) } : undefined
}

/** Codes that open a page of the app are its addresses: the same ones that any phone's camera follows. */
function pathOf(text: string): string {
  const start = text.indexOf('#/')
  if (!isWebAddress(text) || start < 0) return ''
  const { route, query } = readAddress(text.slice(start))
  if (!pageRow(route)) return ''
  const pairs = Object.entries(query).map((pair) => pair.join('='))
  return pairs.length ? `${route}?${pairs.join('&')}` : route
}

interface Detector {
  detect: (source: ImageBitmapSource) => Promise<{ rawValue: string }[]>
}
interface DetectorKind {
  new (): Detector
  getSupportedFormats: () => Promise<readonly string[]>
}

/** The browser's own reader knows the bars of parcels too; where there is none, a library reads square codes. */
export async function codeReader(): Promise<Detector> {
  const own = (globalThis as { BarcodeDetector?: DetectorKind }).BarcodeDetector
  const Kind = (await own?.getSupportedFormats())?.length
    ? own!
    : (await late(() => import('qr/decode.js'))).BarcodeDetector
  return new Kind()
}
