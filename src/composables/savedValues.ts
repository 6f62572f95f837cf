import { shallowReactive } from 'vue'

/**
 * Values that people change and the server keeps, each under its key. Of what is changed while the
 * former value is still being saved, the latest is saved next; one that was refused stays unsaved.
 */
export function useSavedValues<Key, Value>(save: (key: Key, value: Value) => Promise<boolean>) {
  const unsaved = shallowReactive(new Map<Key, Value>())
  const underWay = new Map<Key, Promise<void>>()

  function put(key: Key, value: Value): void {
    unsaved.set(key, value)
    void start(key)
  }

  function start(key: Key): Promise<void> {
    const going = underWay.get(key) ?? run(key)
    underWay.set(key, going)
    return going
  }

  async function run(key: Key): Promise<void> {
    try {
      for (;;) {
        const value = unsaved.get(key)!
        const isSaved = await save(key, value)
        if (unsaved.get(key) !== value) continue
        if (isSaved) unsaved.delete(key)
        return
      }
    } finally {
      underWay.delete(key)
    }
  }

  /** Waits for what is being saved of these, tries again what was not, and answers whether all is saved. */
  async function areSaved(keys: Key[]): Promise<boolean> {
    const isLeft = (key: Key) => unsaved.has(key)
    await Promise.all(keys.filter(isLeft).map(start))
    return !keys.some(isLeft)
  }

  return { unsaved, put, areSaved }
}
