const waiting = new Set<ReturnType<typeof setTimeout>>()
const begin = globalThis.setTimeout

globalThis.setTimeout = Object.assign((...args: Parameters<typeof begin>) => {
  const timer = begin(...args)
  // What follows at once still comes: the app tidies up in it.
  if (args[1]) waiting.add(timer)
  return timer
}, begin)

/** What a test waits for ends with it. */
export function endTimers(): void {
  waiting.forEach(clearTimeout)
  waiting.clear()
}

// Those of jsdom stop for good where a test has turned the clock meanwhile.
globalThis.requestAnimationFrame = (draw) => {
  const timer = begin(() => draw(performance.now()), 16)
  waiting.add(timer)
  return Number(timer)
}
globalThis.cancelAnimationFrame = clearTimeout
