import { requestRows } from '../../demo/packaging/requests'
import { table } from '../../table'
import type { KeptRequest } from './keptRequest'

export const packagingRequests = table<KeptRequest>('packagingRequests', requestRows, {
  stays: true,
})

/** Agreements that were given, each good for one request. */
export const packagingAgreements = table<{ id: number; uid: number }>(
  'packagingAgreements',
  () => [],
  { stays: true },
)

/** Files on their way between two pages, under a name that only these know. */
export const fileExchanges = table<{ fileId: string; fileList: unknown[] }>('fileExchanges')
