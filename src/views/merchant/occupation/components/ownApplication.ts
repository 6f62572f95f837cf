import { onLoad, usePage } from '@/kit/page'
import { useRequest } from '@/composables/request'
import type { EntryApplication } from '@/records/entry'
import { api } from '@/utils/api'

/** A page that reads the user's entry application back. */
export function useOwnApplication() {
  const { data } = usePage({
    companyInfo: undefined as EntryApplication | undefined,
    /** He has not applied. */
    isMissing: false,
    hasFailed: false,
  })
  const { getRequest } = useRequest()

  async function getInfo() {
    const reply = await getRequest<EntryApplication | null>(api.merchant_occupation, {}, true)
    data.hasFailed = !reply.ok
    if (!reply.ok) return
    data.companyInfo = reply.data ?? undefined
    data.isMissing = !reply.data
  }
  onLoad(getInfo)
  return { data, getInfo }
}
