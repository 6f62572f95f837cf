import { onceAppEvent } from '@/kit/appEvents'
import { onShow, onUnload } from '@/kit/page'
import { navigateTo } from '@/kit/pages'
import type { Address } from '@/records/address'

/** Opens the address book. What is chosen there goes to whoever asked last; turning back chooses nothing. */
export function useAddressChoice(): (take: (address: Address) => void) => void {
  let stopWaiting = () => {}
  onShow(() => stopWaiting())
  onUnload(() => stopWaiting())
  return (take) => {
    stopWaiting()
    stopWaiting = onceAppEvent('chooseAdress', take)
    navigateTo('/mine/address/address', { isChoose: true })
  }
}
