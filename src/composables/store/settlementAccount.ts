import { navigateTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import { actingStore } from '@/utils/empowerment/stores'
import { useRecord } from '../record'

interface Channel {
  id: Loose
  settlementId: Loose
  /** 0 under review, 1 passed, 2 refused. */
  settleStatus: Loose
}

/** Where the money of the acting store goes: its first payment channel, or the form to apply for one. */
export function useSettlementAccount() {
  const channels = useRecord<Channel[]>('/manage/v3/pay/channel/list', actingStore)
  return {
    channels,
    open(): void {
      const [first] = channels.value ?? []
      if (!first) return void navigateTo('/auth/settleForm/index')
      const { settlementId, id } = first
      navigateTo('/auth/detail/index', { settlementId, id })
    },
  }
}
