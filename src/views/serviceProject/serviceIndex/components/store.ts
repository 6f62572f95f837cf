import { useRoster } from '@/composables/clinic/roster'
import { useRecord } from '@/composables/record'
import { onceAppEvent } from '@/kit/appEvents'
import { onShow, onUnload } from '@/kit/page'
import { navigateTo } from '@/kit/pages'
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
    if (store && !data.merchant.id) take(withRoundedDistance(store))
  }

  /** Nothing of the former store holds here, but what its customer has chosen of himself. */
  function take(store: Store) {
    const isSame = same(data.merchant.id, store.id)
    data.merchant = store
    if (isSame) return
    data.doctor = {}
    for (const record of [service, rule, choosesTherapist, therapists]) {
      record.value = undefined
      void record.load()
    }
    void roster.restart()
  }

  function takeOnly({ list, total }: { list?: Therapist[]; total?: Loose }) {
    const only = same(total, 1) ? list?.[0] : undefined
    if (only && !data.doctor.id) data.doctor = only
  }

  let stopWaiting = () => {}
  function change() {
    stopWaiting()
    stopWaiting = onceAppEvent('productChooseMerchant', take)
    navigateTo('/merchant/nearby/nearby', { productId: data.projectId, productChoose: true })
  }
  onShow(() => stopWaiting())
  onUnload(() => stopWaiting())

  return { stores, service, rule, choosesTherapist, therapists, roster, change }
}
