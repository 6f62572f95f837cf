/**
 * The screen's brightness and whether it may go dark. A browser has no say over the brightness: the
 * door remembers what it was set to, so that whoever raised it can give it back.
 */
let brightness = 0.5

export const screenBrightness = (): number => brightness
export function setScreenBrightness(value: number): void {
  brightness = Math.min(1, Math.max(0, value))
}

let lock: { release: () => Promise<void> } | undefined
let isWanted = false
let isAsking = false

async function takeLock(): Promise<void> {
  if (!isWanted || lock || isAsking || document.visibilityState !== 'visible') return
  isAsking = true
  try {
    lock = await navigator.wakeLock?.request('screen')
    // The phone takes it back whenever the app is out of sight.
    if (!isWanted) void releaseLock()
  } catch {
    // A phone that saves power says no.
  } finally {
    isAsking = false
  }
}

async function releaseLock(): Promise<void> {
  const held = lock
  lock = undefined
  await held?.release().catch(() => {})
}

function renewLock(): void {
  if (document.visibilityState !== 'visible') return void (lock = undefined)
  void takeLock()
}

/** Keeps the screen lit until it is told otherwise. */
export function keepScreenOn(on: boolean): void {
  isWanted = on
  if (on) {
    document.addEventListener('visibilitychange', renewLock)
    void takeLock()
  } else {
    document.removeEventListener('visibilitychange', renewLock)
    void releaseLock()
  }
}
