const { NOW } = process.env

/** By how many ms the clocks of server and phones are ahead: with `NOW` they go on from that moment. */
export const ahead = NOW ? new Date(NOW).getTime() - Date.now() : 0

/** Runs here and in the browser. */
export function moveClock(ahead: number): void {
  const RealDate = Date
  const now = () => RealDate.now() + ahead
  globalThis.Date = class extends RealDate {
    constructor(...parts: [] | [number]) {
      super(...(parts.length ? parts : ([now()] as const)))
    }
    static override now = now
  } as DateConstructor
}
