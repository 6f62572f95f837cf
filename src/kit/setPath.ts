/**
 * Writes a field by path: "query.merchantId", "list[2].name". Missing steps on the way are made:
 * lists when the last step is a number, records otherwise.
 */
export function setPath(target: Record<string, any>, path: string, value: unknown): void {
  const steps = path.replaceAll(']', '').replaceAll('[', '.').split('.')
  if (steps.some((step) => step === '__proto__')) return
  const last = steps.pop()!
  let container = target
  for (const step of steps) {
    if (!container[step] || typeof container[step] !== 'object')
      container[step] = /^\d+$/.test(last) ? [] : {}
    container = container[step]
  }
  container[last] = value
}
