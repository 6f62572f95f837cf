import { computed } from 'vue'
import { onReconnect } from '@/kit/page'
import type { Loose } from '@/records/loose'
import { readJson } from '@/rules/loose'
import { actingStore } from '@/utils/empowerment/stores'
import { useRecord } from '../record'

interface PayChannel {
  /** 1: approved. */
  settleStatus: Loose
  /** JSON text. */
  params?: string
}

interface Params {
  settlement?: {
    legalCertName?: string
    legalCertId?: string
    bankName?: string
    cardNo?: string
    legalMp?: string
  }
  attachFile?: { bankPic?: string }
}

/** How far the store is with its first payment channel, and the card that its money goes to. */
export function usePayChannel() {
  const channels = useRecord<{ settlementId: Loose }[]>('/manage/v3/pay/channel/list', actingStore)
  const channel = useRecord<PayChannel>(() => {
    const id = String(channels.value?.[0]?.settlementId ?? '')
    return `/manage/v3/network/access/${encodeURIComponent(id)}`
  })
  const params = computed(() => readJson<Params>(channel.value?.params, {}))

  async function load(): Promise<void> {
    await channels.load()
    if (channels.value || channels.isMissing) await channel.load()
  }
  onReconnect(load)

  /** For a step that goes by how far it is. */
  const isKnown = async (): Promise<boolean> =>
    (await channels.isKnown('进件信息')) && channel.isKnown('进件信息')
  return { channel, params, load, isKnown }
}
