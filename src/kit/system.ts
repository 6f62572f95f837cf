import { randomText } from './random'
import { readStored, writeStored } from './storage'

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

/** Browser, device and operating system by name, as far as the browser tells. */
export interface DeviceInfo {
  browser: string
  browserVersion: string
  manufacturer: string
  model: string
  /** Made for this browser when it is first asked for. */
  deviceId: string
  os: string
  osVersion: string
}

const BROWSERS: [name: string, pattern: RegExp][] = [
  ['edge', /Edg\w*\/([\d.]+)/],
  ['firefox', /(?:Firefox|FxiOS)\/([\d.]+)/],
  ['chrome', /(?:Chrome|CriOS)\/([\d.]+)/],
  ['safari', /Version\/([\d.]+).*Safari/],
]
const SYSTEMS: [name: string, pattern: RegExp][] = [
  ['android', /Android ([\d.]+)/],
  ['ios', /(?:iPhone )?OS ([\d_]+) like Mac/],
  ['macos', /Mac OS X ([\d_.]+)/],
  ['windows', /Windows NT ([\d.]+)/],
  ['linux', /Linux()/],
]

export function deviceInfo(): DeviceInfo {
  const agent = navigator.userAgent
  const find = (known: typeof BROWSERS): [name: string, version: string] => {
    for (const [name, pattern] of known) {
      const [, version] = pattern.exec(agent) ?? []
      if (version !== undefined) return [name, version.replaceAll('_', '.')]
    }
    return ['', '']
  }
  const [browser, browserVersion] = find(BROWSERS)
  const [os, osVersion] = find(SYSTEMS)
  const model = /Android [^;)]*; ([^;)]+?)(?: Build[^)]*)?\)/.exec(agent)?.[1] ?? ''
  const apple = /iPhone|iPad|Macintosh/.exec(agent)?.[0]
  return {
    browser,
    browserVersion,
    manufacturer: apple ? 'Apple' : (model.split(' ')[0] ?? ''),
    model: apple ?? model,
    deviceId: deviceId(),
    os,
    osVersion,
  }
}

function deviceId(): string {
  const kept: string = readStored('deviceId')
  if (kept) return kept
  const made = randomText(16)
  writeStored('deviceId', made)
  return made
}
