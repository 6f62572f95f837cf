import { ref } from 'vue'
import { onReconnect } from '@/kit/page'
import type { Loose } from '@/records/loose'
import { readJson } from '@/rules/loose'
import { actingStore } from '@/utils/empowerment/stores'
import { useRequest } from '../request'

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
  const { getRequest } = useRequest()
  const channel = ref<PayChannel>()
  const params = ref<Params>({})

  async function load(): Promise<void> {
    const list = await getRequest<{ settlementId: Loose }[] | null>(
      '/manage/v3/pay/channel/list',
      actingStore(),
    )
    const first = list.ok ? list.data?.[0] : undefined
    if (!first) return
    const reply = await getRequest<PayChannel | null>(
      `/manage/v3/network/access/${encodeURIComponent(first.settlementId)}`,
    )
    if (!reply.ok) return
    channel.value = reply.data ?? undefined
    params.value = readJson<Params>(reply.data?.params, {})
  }
  onReconnect(load)
  return { channel, params, load }
}
