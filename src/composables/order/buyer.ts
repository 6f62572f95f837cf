import type { Address } from '@/records/address'
import { currentUser, excludeSpecial } from '@/utils/request'
import { useAwaited } from '../awaited'
import { useKept } from '../kept'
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
  useKept(data, ['address', 'realName', 'phone'], { whole: ['address'] })

  function fillBuyer(): void {
    const user = currentUser()
    data.realName ||= excludeSpecial(user?.realName || user?.nickName || '')
    data.phone ||= user?.mobile ?? ''
  }

  const standard = useAwaited(
    '收货地址',
    () => getRequest<Address | null>('/api/address/get/default'),
    (address) => {
      if (address && !data.address.id) data.address = address
    },
    () => !!data.address.id,
  )

  return { fillBuyer, standard }
}
