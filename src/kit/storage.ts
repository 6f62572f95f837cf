/** A key-value storage of the browser: kinds are kept, an absent key reads as "". */
function storageOf(find: () => Storage | undefined) {
  /** What the browser won't take, since it is full or blocked: kept until the app closes. */
  const memory = new Map<string, string>()

  /** Missing where the browser keeps nothing; some refuse even the question. */
  function storage(): Storage | undefined {
    try {
      return find()
    } catch {
      return undefined
    }
  }

  function read(key: string): any {
    const text = memory.get(key) ?? storage()?.getItem(key)
    if (text == null) return ''
    try {
      return JSON.parse(text)
    } catch {
      return ''
    }
  }

  function write(key: string, value: unknown): void {
    if (value === undefined) return remove(key)
    const text = JSON.stringify(value)
    try {
      storage()!.setItem(key, text)
      memory.delete(key)
    } catch {
      // A former value would come back when the app starts anew.
      remove(key)
      memory.set(key, text)
    }
  }

  function remove(key: string): void {
    memory.delete(key)
    storage()?.removeItem(key)
  }

  const keys = (): string[] => [...memory.keys(), ...Object.keys(storage() ?? {})]

  function clear(): void {
    memory.clear()
    storage()?.clear()
  }

  return { read, write, remove, keys, clear }
}

const phone = storageOf(() => localStorage)
export const {
  read: readStored,
  write: writeStored,
  remove: removeStored,
  keys: storedKeys,
} = phone

/** What only this window knows; it survives a reload. */
export const ofWindow = storageOf(() => sessionStorage)

export function clearStored(): void {
  phone.clear()
  ofWindow.clear()
}
