import { navigateTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import { actingStore } from '@/utils/empowerment/stores'
import { sayWhy } from '@/utils/request'
import { useAction } from '../action'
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
  /** Nobody applies anew because his channels could not be had. */
  const { run: open } = useAction(async () => {
    if (!channels.value) await channels.load()
    const [first] = channels.value ?? []
    if (first) {
      const { settlementId, id } = first
      navigateTo('/auth/detail/index', { settlementId, id })
    } else if (channels.isMissing) navigateTo('/auth/settleForm/index')
    else sayWhy(channels.failure)
  })
  return { channels, open }
}
