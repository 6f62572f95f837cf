/*
 * Serves packaging requests to the people who list, open or cancel them. requestOf finds the
 * stored row for a buyer or a maker, while foundRequests and cancel turn rows into records through
 * requestRecord before they judge them. Only cancel writes here, directly on the row it is given.
 */
import type { Loose } from '@/records/loose'
import type { PackagingRequest } from '@/records/packaging'
import type { User } from '@/records/user'
import { same } from '@/rules/loose'
import { isOpen } from '@/rules/packaging/requests'
import { people } from '../../people'
import type { Call, Platform } from '../../platform'
import { refuse } from '../../table'
import { formsOf } from '../../tables/packaging/forms'
import type { KeptRequest } from '../../tables/packaging/keptRequest'
import { packagingRequests } from '../../tables/packaging/requests'
import { keeps } from '../store/signing'

/** The rows that a list asks for by state and words, the latest first. */
export function foundRequests(call: Call, requests: KeptRequest[]): { list: PackagingRequest[] } {
  const { state } = call.data
  const words = call.text('search').trim()
  const found = requests
    .map((request) => requestRecord(request, call))
    .filter((record) => {
      // State 0 is a real filter, the one that cancel sets, so only undefined and the empty string
      // mean "any state".
      const isAsked = [undefined, ''].includes(state) || same(record.state, state)
      return isAsked && `${record.code}${record.nickName}${record.text}`.includes(words)
    })
  // Equal dates fall back to the higher id, which keeps pages in a steady order.
  const latestFirst = found.toSorted(
    (a, b) => b.createDate.localeCompare(a.createDate) || b.id - a.id,
  )
  return { list: call.page(latestFirst) }
}

/** Gives a request up; whoever asks twice has been heard. */
export function cancel(request: KeptRequest, call: Call): void {
  if (request.state === 0) return
  // Comes after the check for 0, so a repeated cancellation returns quietly instead of being
  // judged again.
  if (!isOpen(requestRecord(request, call))) refuse('合同已签订，不能取消报价')
  request.state = 0
}

export function requestRecord(
  request: KeptRequest,
  platform: Pick<Platform, 'rows'>,
): PackagingRequest {
  // These fields stay out of the record under their own names; answers returns as JSON in text,
  // which the search reads.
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
  // An id may arrive as text: '12' finds 12, and what is no number becomes NaN and finds nothing.
  const request = platform.rows(packagingRequests).find((each) => each.id === Number(id))
  const isOwn =
    request &&
    (side === 'buyer' ? request.uid === user.id : keeps(platform, user, request.merchantId))
  return isOwn ? request : refuse('定制单不存在')
}
