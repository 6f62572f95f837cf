import type { Loose } from '@/records/loose'
import type { AnswerEntry, PackagingRequest } from '@/records/packaging'
import type { User } from '@/records/user'
import { requestRows } from '../../demo/packaging/requests'
import { people } from '../../people'
import type { Platform } from '../../platform'
import { refuse, table } from '../../table'
import { keeps } from '../../steps/store/signing'
import { formsOf } from './forms'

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

export function requestRecord(
  request: KeptRequest,
  platform: Pick<Platform, 'rows'>,
): PackagingRequest {
  const { answers, uid, formCode, readContent, protocolId, ...fields } = request
  const buyer = platform.rows(people).find(({ id }) => id === uid)
  return {
    ...fields,
    nickName: buyer?.nickName,
    avatar: buyer?.avatar,
    text: JSON.stringify(answers),
    formVos: formsOf(platform, formCode),
    isContract: request.toType === 2 ? 1 : 0,
  }
}

type Side = 'buyer' | 'maker'

/** A request for one of its two sides; nobody else learns of it. */
export function requestOf(platform: Platform, user: User, side: Side, id: Loose): KeptRequest {
  const request = platform.rows(packagingRequests).find((each) => each.id === Number(id))
  const isOwn =
    request &&
    (side === 'buyer' ? request.uid === user.id : keeps(platform, user, request.merchantId))
  return isOwn ? request : refuse('定制单不存在')
}
