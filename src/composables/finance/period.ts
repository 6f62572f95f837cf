import { ref } from 'vue'
import type { Loose } from '@/records/loose'
import { periodFields, thisMonth, type FinancePeriod } from '@/rules/finance/period'
import { getStorage, setStorage } from '@/utils/request'

interface SavedPeriod extends FinancePeriod {
  isDefault: boolean
}
const KEY = 'cwSetDefaultConfig'

/** The period that a finance page shows; all of them begin with the one that was confirmed last. */
export function useFinancePeriod() {
  const saved = getStorage<Partial<SavedPeriod> | undefined>(KEY) || {}
  const { dateIndex, startTime = '', endTime = '' } = saved
  const period = ref<FinancePeriod>(
    dateIndex === undefined ? thisMonth : { dateIndex, startTime, endTime },
  )
  return {
    period,
    /** Shows another period; the next page begins with it if it is to be kept. */
    confirm(chosen: FinancePeriod, isKept: boolean): void {
      period.value = chosen
      if (isKept) setStorage(KEY, { ...saved, ...chosen, isDefault: true })
    },
    /** What calls send: the period, and the store that the user acts for unless it is all of them. */
    fields: (ownCode?: number) => ({
      ...periodFields(period.value, ownCode),
      merchantId: getStorage<Loose>('inMerchantId') || undefined,
    }),
  }
}
