/*
 * Lets the maker's staff list, quote, cancel and sign packaging requests, and word their
 * contracts. A single request is reached through asked, by its id, or through worded, by the code
 * of its contract; both leave it to requestOf to decide in the role of 'maker'. A quotation puts
 * the request in state 2, the buyer's acceptance in state 3, and only then can isConfirm and after
 * it toType become 1. A changed quotation starts this over.
 */
import type { Deliver, Instalment, PackagingRequest, Quotation } from '@/records/packaging'
import { readJson, same } from '@/rules/loose'
import { blocksOf, builtQuotation, figure, type QuotationBlock } from '@/rules/packaging/quotation'
import { isOpen } from '@/rules/packaging/requests'
import { money, readFields, text } from '../../fields'
import { people } from '../../people'
import { area, dateText, type Call } from '../../platform'
import { contractOfRequest, termsOf } from '../../steps/packaging/contract'
import { instalments } from '../../steps/packaging/instalments'
import { cancel, foundRequests, requestOf, requestRecord } from '../../steps/packaging/requests'
import { sign, drawnName } from '../../steps/store/signing'
import { refuse } from '../../table'
import { askedStores } from '../../tables/member/staff'
import { packagingRequests } from '../../tables/packaging/requests'
import { contracts } from '../../tables/store/contracts'

/** What the maker of packaging does about the requests of his customers. */

const asked = (call: Call) => requestOf(call.platform, call.staff, 'maker', call.data.id as number)

/** The prices for exactly what was asked; amounts are worked out here again. */
function readQuotation(call: Call, request: PackagingRequest): Quotation {
  const sent = readJson<Partial<Quotation>>(call.data.detail, {})
  const { amount } = readFields({ data: sent }, { amount: money('请填写总价', 0) })
  // The delivery is read from the last form. The optional calls let a detail without forms pass as
  // an empty delivery, which then meets the check of the date below.
  const deliver = readJson<Deliver>(sent.forms?.at?.(-1)?.deliver, {} as Deliver)
  const { deliveryDate } = readFields(
    { data: { ...deliver } },
    { deliveryDate: text('请选择交货日期', 10) },
  )
  const stages = instalments(deliver.stages)
  // Only delivery type 2 needs instalments: at least one, each with a date and a rate that figure
  // can read.
  const isUnclear = ({ payDate, rate }: Instalment) => !payDate || figure(rate) === undefined
  if (same(deliver.type, 2) && (!stages.length || stages.some(isUnclear)))
    refuse('请填写分期付款日期和比例')
  // blocksOf gets a copy of the request with the sent detail as its content; the stored request is
  // not touched here.
  const blocks: QuotationBlock[] = blocksOf({ ...request, content: JSON.stringify(sent) })
  // The amount is divided by 100 on its way in: 12345 becomes 123.45.
  return builtQuotation(blocks, { deliveryDate, type: deliver.type, stages }, amount / 100)
}

export default area(({ get, post, platform }) => {
  get('/manage/v3/morvane/customized/list', (call) => {
    const stores = askedStores(call)
    const requests = call.rows(packagingRequests)
    return foundRequests(
      call,
      requests.filter(({ merchantId }) => stores.includes(merchantId)),
    )
  })
  get('/manage/v3/morvane/customized/detail', (call) => requestRecord(asked(call), call))
  get('/manage/v3/morvane/customized/contacts', (call) => {
    const { uid } = asked(call)
    return call.rows(people).find(({ id }) => id === uid)?.mobile
  })
  post('/manage/v3/morvane/customized/cancel', (call) => cancel(asked(call), call))

  /** A new price is accepted anew, before anybody signs. */
  post('/manage/v3/morvane/customized/submit', (call) => {
    const request = asked(call)
    const record = requestRecord(request, call)
    if (!isOpen(record)) refuse('该定制单已不能报价')
    const content = JSON.stringify(readQuotation(call, record))
    // Sending the same quotation twice changes nothing, so a price that the buyer has accepted
    // stays accepted. This relies on readQuotation giving the same text for the same input.
    if (content === request.content) return
    Object.assign(request, {
      content,
      state: 2,
      quoteDate: dateText(call.now),
      isConfirm: 0,
      toType: 0,
    })
    // A signature under the old price must not stand under the new one. There may be no contract
    // yet.
    const contract = call.rows(contracts).find(({ requestId }) => requestId === request.id)
    if (contract) delete contract.first
  })

  post('/manage/v3/morvane/customized/confirm', (call) => {
    const request = asked(call)
    if (request.state !== 3) refuse('请等待客户确认报价')
    request.isConfirm = 1
  })

  post('/manage/v3/morvane/customized/contract', (call) => {
    const request = asked(call)
    // Once toType is set, a repeated call ends quietly and nothing is signed twice. It is set only
    // after sign, so a failure there leaves the step open to another try.
    if (request.toType) return
    if (request.state !== 3 || !request.isConfirm) refuse('请先确认合同')
    const { realName, nickName } = call.staff
    sign(platform, contractOfRequest(platform, request), 1, {
      by: realName || nickName || '',
      uploadId: drawnName(call),
    })
    request.toType = 1
  })

  // The terms of a contract, until they are settled

  const worded = (call: Call) => {
    // The request is found by way of the contract; a code that no contract has leads to request id
    // 0.
    const contract = call.rows(contracts).find(({ code }) => code === call.text('code'))
    const request = requestOf(platform, call.staff, 'maker', contract?.requestId ?? 0)
    return { contract: contract!, request }
  }
  get('/manage/v3/morvane/customized/params', (call) => ({
    dynamics: termsOf(platform, worded(call).request),
  }))
  post('/manage/v3/morvane/customized/params', (call) => {
    const { contract, request } = worded(call)
    // Terms can change until the maker confirms. A new quotation sets isConfirm back to 0 and so
    // opens them again.
    if (request.isConfirm) refuse('合同已确认，不能修改')
    contract.terms = readJson<Record<string, unknown>>(call.data.params, {})
  })
})
