import { onScopeDispose } from 'vue'
import { Listeners } from './listeners'

type Handler = (payload: any) => void
const listeners = new Listeners<Record<string, Handler>>()

/** Events between pages. The answered function takes the handler off again. */
export const onAppEvent = listeners.on

export const emitAppEvent = (name: string, payload?: unknown): void => listeners.tell(name, payload)

/** Listens as long as the component lives. */
export function useAppEvent(name: string, handler: Handler): void {
  onScopeDispose(onAppEvent(name, handler))
}
