/** Asks a question of which only the latest counts: answers to earlier ones never come back. */
export function useLatest<Args extends unknown[], Answer>(ask: (...args: Args) => Promise<Answer>) {
  let turn = 0
  return (...args: Args): Promise<Answer> => {
    const mine = ++turn
    return new Promise((resolve, reject) => {
      ask(...args).then(
        (answer) => mine === turn && resolve(answer),
        (error) => mine === turn && reject(error),
      )
    })
  }
}
