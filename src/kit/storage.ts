/** What the phone's storage won't take, since it is full or blocked: kept until the app closes. */
const memory = new Map<string, string>()

/** Missing where the browser keeps nothing; some refuse even the question. */
function storage(): Storage | undefined {
  try {
    return localStorage ?? undefined
  } catch {
    return undefined
  }
}

/** The phone's key-value storage: kinds are kept, an absent key reads as "". */
export function readStored(key: string): any {
  const text = memory.get(key) ?? storage()?.getItem(key)
  if (text == null) return ''
  try {
    return JSON.parse(text)
  } catch {
    return ''
  }
}

export function writeStored(key: string, value: unknown): void {
  if (value === undefined) return removeStored(key)
  const text = JSON.stringify(value)
  try {
    storage()!.setItem(key, text)
    memory.delete(key)
  } catch {
    // A former value would come back when the app starts anew.
    removeStored(key)
    memory.set(key, text)
  }
}

export function removeStored(key: string): void {
  memory.delete(key)
  storage()?.removeItem(key)
}

export const storedKeys = (): string[] => [...memory.keys(), ...Object.keys(storage() ?? {})]

export function clearStored(): void {
  memory.clear()
  storage()?.clear()
}
