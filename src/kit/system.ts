/** What the device says of itself. The app runs in a browser, yet behaves as on a phone. */
export interface SystemInfo {
  platform: 'android' | 'ios'
  model: string
  system: string
  /** Of the app's frame: in a desktop browser a phone-wide column. */
  windowWidth: number
  windowHeight: number
  statusBarHeight: number
  pixelRatio: number
}

export const frame = (): HTMLElement => document.getElementById('app')!

export function systemInfo(): SystemInfo {
  const agent = navigator.userAgent
  const isApple = /iPhone|iPad|Macintosh/.test(agent)
  const box = frame().getBoundingClientRect()
  const inset = getComputedStyle(frame()).getPropertyValue('--inset-top')
  return {
    platform: isApple ? 'ios' : 'android',
    model: /\(([^)]*)\)/.exec(agent)?.[1] ?? 'phone',
    system: agent,
    windowWidth: box.width || innerWidth || 375,
    windowHeight: box.height || innerHeight,
    statusBarHeight: parseFloat(inset) || 0,
    pixelRatio: devicePixelRatio || 1,
  }
}

/** Layout units (750 to the frame's width) in px. */
export const unitsToPx = (units: number): number => (units * systemInfo().windowWidth) / 750
