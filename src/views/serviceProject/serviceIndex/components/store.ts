import { useRoster } from '@/composables/clinic/roster'
import { useRecord } from '@/composables/record'
import { useAppEvent } from '@/kit/appEvents'
import { thisPage } from '@/kit/page'
import { navigateTo, pageBelow } from '@/kit/pages'
import type { StoreService, Therapist } from '@/records/appointment'
import type { BookingRule } from '@/records/clinic'
import type { Loose } from '@/records/loose'
import type { Store } from '@/records/store'
import { withRoundedDistance } from '@/rules/distance'
import { same } from '@/rules/loose'
import type { BookingData } from './fields'

/**
 * The store where a service is booked: what it takes for it, its terms, its therapists and its hours. The
 * first that has it stands there until the customer chooses another. `takeService` hears whenever it is known.
 */
export function useServiceStore(data: BookingData, takeService: () => void) {
  const page = thisPage()
  const stores = useRecord<Store[]>(
    '/api/merchant/page',
    () => ({ productId: data.projectId, isBusiness: 1 }),
    { take: takeFirst },
  )
  const ofStore = () => ({ merchantId: data.merchant.id })
  const service = useRecord<StoreService>(
    '/api/product/detailSku',
    () => ({ ...ofStore(), id: data.projectId, skuId: data.skuId }),
    { take: takeService },
  )
  const rule = useRecord<BookingRule>('/api/rostering/v3/register/getRule', () => ({
    ...ofStore(),
    type: 2,
  }))
  const choosesTherapist = useRecord<boolean>('/api/rostering/v3/canChooseTherapist', ofStore)
  const therapists = useRecord<{ list?: Therapist[]; total?: Loose }>(
    '/api/v3/professional/page',
    () => ({ ...ofStore(), page: 1, limit: 2, isAppointment: 1, status: 1, type: 2 }),
    { take: takeOnly },
  )
  const roster = useRoster(
    data,
    {
      days: '/api/rostering/v3/getRosteringServiceDays',
      shifts: '/api/rostering/v3/getServiceShiftData',
    },
    () => ({ ...ofStore(), serviceId: data.projectId }),
  )

  function takeFirst(found: Store[]) {
    const store = found.find(({ isGoods }) => !same(isGoods, 0))
    if (!store || data.merchant.id) return
    data.merchant = withRoundedDistance(store)
    open()
  }
  /** The store is known already where the phone has loaded the app anew. */
  const load = () => (data.merchant.id ? open() : void stores.load())

  /** Nothing of a former store holds here, but what its customer has chosen of himself. */
  function open() {
    data.doctor = {}
    for (const record of [service, rule, choosesTherapist, therapists]) {
      record.value = undefined
      void record.load()
    }
    void roster.restart()
  }

  /** Before a booking: how it can be paid, and who serves its customer. */
  async function isKnown(): Promise<boolean> {
    // What was bought before is paid.
    if (!data.orderProductId && !(await rule.isKnown('支付方式'))) return false
    if (!(await choosesTherapist.isAnswered('医技师'))) return false
    return !choosesTherapist.value || therapists.isAnswered('医技师')
  }

  function takeOnly({ list, total }: { list?: Therapist[]; total?: Loose }) {
    const only = same(total, 1) ? list?.[0] : undefined
    if (only && !data.doctor.id) data.doctor = only
  }

  const change = () =>
    navigateTo('/merchant/nearby/nearby', { productId: data.projectId, productChoose: true })
  useAppEvent('productChooseMerchant', (store: Store) => {
    // Only the store finder that lies on this page speaks to it.
    if (pageBelow() !== page) return
    const isSame = same(data.merchant.id, store.id)
    page.setData({ merchant: store })
    if (!isSame) open()
  })

  return {
    load,
    stores,
    service,
    rule,
    choosesTherapist,
    therapists,
    roster,
    change,
    isKnown,
  }
}
