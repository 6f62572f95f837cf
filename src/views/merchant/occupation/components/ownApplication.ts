import { useRecord } from '@/composables/record'
import { onLoad } from '@/kit/page'
import type { EntryApplication } from '@/records/entry'
import { api } from '@/utils/api'

/** A page that reads the user's entry application back. */
export function useOwnApplication() {
  const application = useRecord<EntryApplication>(api.merchant_occupation)
  onLoad(application.load)
  return application
}
