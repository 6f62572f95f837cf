/**
 * Asks a question of which only the latest counts: whoever asked before gets the latest answer too, so
 * that nobody fills anything with an old one or waits for ever.
 */
export function useLatest<Args extends unknown[], Answer>(ask: (...args: Args) => Promise<Answer>) {
  let latest: Promise<Answer> | undefined
  return async (...args: Args): Promise<Answer> => {
    latest = ask(...args)
    for (;;) {
      const asked: Promise<Answer> = latest
      const answer = await asked
      if (asked === latest) return answer
    }
  }
}

/**
 * For what takes several steps and may begin anew before it has ended: `const isMine = takeTurn()`, and
 * after each step `if (!isMine()) return`.
 */
export function useTurns(): () => () => boolean {
  let latest = 0
  return () => {
    const mine = ++latest
    return () => mine === latest
  }
}
