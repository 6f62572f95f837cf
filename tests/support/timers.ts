const waiting = new Set<ReturnType<typeof setTimeout>>()
const begin = globalThis.setTimeout
const repeat = globalThis.setInterval

const kept = <Timer extends ReturnType<typeof setTimeout>>(timer: Timer): Timer => {
  waiting.add(timer)
  return timer
}
// What follows at once still comes: the app tidies up in it.
globalThis.setTimeout = Object.assign(
  (...args: Parameters<typeof begin>) => (args[1] ? kept(begin(...args)) : begin(...args)),
  begin,
)
globalThis.setInterval = Object.assign(
  (...args: Parameters<typeof repeat>) => kept(repeat(...args)),
  repeat,
)

/** What a test waits for ends with it. */
export function endTimers(): void {
  waiting.forEach(clearTimeout)
  waiting.clear()
}

// Those of jsdom stop for good where a test has turned the clock meanwhile. After the last test of a
// file there is no window left to draw in.
globalThis.requestAnimationFrame = (draw) =>
  Number(begin(() => typeof window !== 'undefined' && draw(performance.now()), 16))
globalThis.cancelAnimationFrame = clearTimeout
