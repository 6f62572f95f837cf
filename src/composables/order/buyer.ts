import { showToast } from '@/kit/dialogs'
import { onReconnect } from '@/kit/page'
import type { Address } from '@/records/address'
import { currentUser, excludeSpecial, lackOf } from '@/utils/request'
import type { Failure } from '@/utils/request/reply'
import { useKept } from '../kept'
import { useRequest } from '../request'

/** Who gets an order, and where; the address pages write into the same field. */
export const buyerFields = () => ({
  address: {} as Partial<Address>,
  /** Whether he has an address could not be learnt: he is asked for no new one. */
  isAddressLost: false,
  realName: '',
  phone: '',
})

/** Fills in what the app knows of the buyer already. What he has typed or chosen stays. */
export function useBuyer(data: ReturnType<typeof buyerFields>) {
  const { getRequest } = useRequest()
  useKept(data, ['address', 'realName', 'phone'], { whole: ['address'] })

  function fillBuyer(): void {
    const user = currentUser()
    data.realName ||= excludeSpecial(user?.realName || user?.nickName || '')
    data.phone ||= user?.mobile ?? ''
  }

  /** Why his address isn't known. */
  let failure: Failure | undefined
  async function getAddress(): Promise<void> {
    const reply = await getRequest<Address | null>('/api/address/get/default')
    if (data.address.id) return
    data.isAddressLost = !reply.ok
    failure = reply.ok ? undefined : reply
    if (reply.ok && reply.data) data.address = reply.data
  }

  onReconnect(() => void (data.isAddressLost && getAddress()))

  /** Whether the buyer's address is known, or that he has none; a lost answer is asked for again. */
  async function hasAskedAddress(): Promise<boolean> {
    if (data.isAddressLost && !data.address.id) await getAddress()
    const isLost = data.isAddressLost && !data.address.id
    return !isLost || showToast(lackOf('收货地址', failure))
  }

  return { fillBuyer, getAddress, hasAskedAddress }
}
