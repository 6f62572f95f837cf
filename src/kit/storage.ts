/** The phone's key-value storage: kinds are kept, an absent key reads as "". */
export function readStored(key: string): any {
  const text = localStorage.getItem(key)
  if (text === null) return ''
  try {
    return JSON.parse(text)
  } catch {
    return ''
  }
}

export function writeStored(key: string, value: unknown): void {
  if (value === undefined) return localStorage.removeItem(key)
  try {
    localStorage.setItem(key, JSON.stringify(value))
  } catch {
    console.warn(`storage is full: ${key} was not kept`)
  }
}

export function removeStored(key: string): void {
  localStorage.removeItem(key)
}

export function clearStored(): void {
  localStorage.clear()
}
