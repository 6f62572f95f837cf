/** How much longer the app was away than its own clock has noticed. */
let overslept = 0
let leftAt: { steady: number; clock: number } | undefined

/**
 * Milliseconds that have passed, for what runs by the server's time. The browser's own clock stands still
 * while the phone sleeps; for as long the phone's own counts. As long as somebody looks at the app, setting
 * that one moves nothing.
 */
export const passedTime = (): number => performance.now() + overslept

/** Nobody looks at the app from now on. */
export function goAway(): void {
  leftAt = { steady: performance.now(), clock: Date.now() }
}

/** It is in front again. Answers how long it was away. */
export function comeBack(): number {
  if (!leftAt) return 0
  const steady = performance.now() - leftAt.steady
  const away = Math.max(steady, Date.now() - leftAt.clock)
  overslept += away - steady
  leftAt = undefined
  return away
}
