import { isWebAddress } from './webAddress'
import { showToast } from './dialogs'

/** Doors to the device that a page opens with a tap. */

/** Puts a text on the clipboard; answers whether it is there. */
export async function copy(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return copyBySelection(text)
  }
}

/** Over plain http a browser has no clipboard to write to, but it still copies what is selected. */
function copyBySelection(text: string): boolean {
  const field = document.createElement('textarea')
  field.value = text
  field.style.cssText = 'position:fixed;opacity:0'
  document.body.append(field)
  field.select()
  try {
    return document.execCommand('copy')
  } catch {
    return false
  } finally {
    field.remove()
  }
}

/** Offers to call a number. */
export function dial(number: string): void {
  follow(`tel:${number.replace(/[^\d+*#]/g, '')}`)
}

/** Opens a web address outside the app; nothing else than a web address opens. */
export function openOutside(address: string): boolean {
  if (!isWebAddress(address)) return false
  follow(address, '_blank')
  return true
}

/** What a browser would run or show by itself, in the app's name. */
const OWN_SCHEMES = ['javascript:', 'data:', 'vbscript:', 'blob:', 'file:', 'about:']

/** Hands an address to whichever app of the phone opens such ones; answers whether it is one. */
export function openWithApp(address: string): boolean {
  const scheme = schemeOf(address)
  if (!scheme || OWN_SCHEMES.includes(scheme)) return false
  if (!openOutside(address)) follow(address)
  return true
}

function schemeOf(address: string): string | undefined {
  try {
    return new URL(address).protocol
  } catch {
    return undefined
  }
}

/** Changes over to the messaging app, where the phone has it. */
export const openMessenger = (): void => follow('weixin://')

/** A browser lets no page into its settings: the user is told where the switch is. */
export function openSettings(): void {
  showToast('请在浏览器的网站设置中打开权限')
}

/** Hands the way to a place over to the phone's map app; a desktop browser opens an open map. */
export function planRoute(name: string, lat: number | string, lng: number | string): void {
  const place = `${lat},${lng}`
  if (/Android/.test(navigator.userAgent))
    return follow(`geo:${place}?q=${place}(${encodeURIComponent(name)})`)
  const isApple = /iPhone|iPad/.test(navigator.userAgent)
  if (isApple) follow(`maps:?daddr=${place}`)
  else follow(`https://www.openstreetmap.org/directions?to=${place}`, '_blank')
}

/** Puts a file among the phone's downloads, from where it opens. */
export const download = (address: string, name: string): void => follow(address, '', name)

function follow(address: string, target = '', download?: string): void {
  const link = document.createElement('a')
  Object.assign(link, { href: address, target, rel: 'noreferrer' })
  if (download !== undefined) link.download = download
  link.click()
}
