import type { Loose } from '@/records/loose'
import type { AnswerEntry } from '@/records/packaging'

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
