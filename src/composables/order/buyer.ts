import type { Address } from '@/records/address'
import { currentUser, excludeSpecial } from '@/utils/request'
import { useRequest } from '../request'

/** Who gets an order, and where; the address pages write into the same field. */
export const buyerFields = () => ({
  address: {} as Partial<Address>,
  realName: '',
  phone: '',
})

/** Fills in what the app knows of the buyer already. What he has typed or chosen stays. */
export function useBuyer(data: ReturnType<typeof buyerFields>) {
  const { getRequest } = useRequest()

  function fillBuyer(): void {
    const user = currentUser()
    data.realName ||= excludeSpecial(user?.realName || user?.nickName || '')
    data.phone ||= user?.mobile ?? ''
  }

  async function getAddress(): Promise<void> {
    const reply = await getRequest<Address | null>('/api/address/get/default')
    if (reply.ok && reply.data && !data.address.id) data.address = reply.data
  }

  return { fillBuyer, getAddress }
}
