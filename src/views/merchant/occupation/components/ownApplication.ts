import { useRecord } from '@/composables/record'
import { onLoad } from '@/kit/page'
import type { EntryApplication } from '@/records/entry'

/** A page that reads the user's entry application back. */
export function useOwnApplication() {
  const application = useRecord<EntryApplication>('/api/v3/morvane/merchant/occupation')
  onLoad(application.load)
  return application
}
