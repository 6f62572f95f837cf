import { ref } from 'vue'
import { onLoad, onReconnect, onShow } from '@/kit/page'
import type { PackagingRequest } from '@/records/packaging'
import { useRecord } from '../record'
import { useRequest } from '../request'
import { useCancelling } from './requestList'

/** The phone of whoever has sent a request; empty until it is known. */
export function useCustomerPhone(data: { id: string }) {
  const { read } = useRequest()
  const phoneNumber = ref('')
  onLoad(({ id = '' }) => {
    data.id = id
    void load()
  })
  onReconnect(load)
  async function load() {
    const asked = { id: data.id }
    const reply = await read<string | null>('/manage/v3/morvane/customized/contacts', asked)
    if (reply.ok) phoneNumber.value = String(reply.data ?? '')
  }
  return phoneNumber
}

/** A request as its maker follows it: read anew whenever its page shows. */
export function useMakersRequest(data: { id: string }, take: (request: PackagingRequest) => void) {
  const phoneNumber = useCustomerPhone(data)
  const detail = useRecord<PackagingRequest>(
    '/manage/v3/morvane/customized/detail',
    () => ({ id: data.id }),
    {
      take,
    },
  )
  onShow(() => void detail.load())
  return { detail, phoneNumber, cancel: useCancelling('maker', detail) }
}
