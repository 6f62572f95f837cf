import { onScopeDispose } from 'vue'

type Handler = (payload: any) => void
const handlers = new Map<string, Set<Handler>>()

/** Events between pages. The answered function takes the handler off again. */
export function onAppEvent(name: string, handler: Handler): () => void {
  const heard = handlers.get(name) ?? new Set()
  handlers.set(name, heard.add(handler))
  return () => heard.delete(handler)
}

export function onceAppEvent(name: string, handler: Handler): () => void {
  const off = onAppEvent(name, (payload) => {
    off()
    handler(payload)
  })
  return off
}

export function emitAppEvent(name: string, payload?: unknown): void {
  for (const handler of Array.from(handlers.get(name) ?? [])) {
    try {
      handler(payload)
    } catch (error) {
      console.error(error)
    }
  }
}

/** Listens as long as the component lives. */
export function useAppEvent(name: string, handler: Handler): void {
  onScopeDispose(onAppEvent(name, handler))
}
