import type { Loose } from '@/records/loose'
import type { AnswerEntry } from '@/records/packaging'
import { requestRows } from '../../demo/packaging/requests'
import { table } from '../../table'

export interface KeptRequest {
  id: number
  code: string
  uid: number
  /** The agreement that it was sent under; it brings one request. */
  protocolId: Loose
  formCode: string
  merchantId: number
  formMerchantId?: number
  state: 0 | 1 | 2 | 3 | 4
  createDate: string
  quoteDate?: string
  answers: AnswerEntry[]
  content?: string
  /** The quotation that its buyer has read last: only this one can he accept. */
  readContent?: string
  isConfirm: 0 | 1
  toType: 0 | 1 | 2
  orderId?: number
}

export const packagingRequests = table<KeptRequest>('packagingRequests', requestRows)

/** Agreements that were given, each good for one request. */
export const packagingAgreements = table<{ id: number; uid: number }>('packagingAgreements')

/** Files on their way between two pages, under a name that only these know. */
export const fileExchanges = table<{ fileId: string; fileList: unknown[] }>('fileExchanges')
