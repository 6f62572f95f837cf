/*
 * Takes a buyer's packaging request from the agreement to the order. An agreement is stored first,
 * a request in state 1 is made under it, the buyer accepts a quoted price by moving it from state
 * 2 to 3, then signs the contract and has the order made. Between these steps the maker's handlers
 * in quotations.ts change the same rows, so each step here checks the state anew. The last routes
 * keep lists of files under a file id and make a PDF with drawing instructions.
 */
import { isOn, readJson, same } from '@/rules/loose'
import { buyerSigns, lacksOrder } from '@/rules/packaging/requests'
import { listOf, readFields, text } from '../../fields'
import { pdf, typeset } from '../../pdf'
import { brief } from '../../lines'
import { area, dateText, type Call } from '../../platform'
import { buyerOf, contractOfRequest } from '../../steps/packaging/contract'
import { orderOfRequest } from '../../steps/packaging/orders'
import { foundRequests, cancel, requestOf, requestRecord } from '../../steps/packaging/requests'
import { contractRecord, keeps, sign, drawnName } from '../../steps/store/signing'
import { refuse } from '../../table'
import { formsOf, packagingForms } from '../../tables/packaging/forms'
import type { KeptRequest } from '../../tables/packaging/keptRequest'
import {
  fileExchanges,
  packagingAgreements,
  packagingRequests,
} from '../../tables/packaging/requests'
import { stores } from '../../tables/store/stores'

/**
 * Buyers reach a request only through here; the role 'buyer' is what sets it apart from the
 * maker's lookup.
 */
const own = (call: Call, id: unknown = call.data.id) =>
  requestOf(call.platform, call.user, 'buyer', id as number)

/** The answers as they were given, under the names that the forms have. */
function readAnswers(call: Call, code: string) {
  const forms = call.rows(packagingForms).filter((form) => form.code === code)
  if (!forms.length) refuse('请选择定制类型')
  const column = { fieldId: text(), fieldValue: text('', 5000) }
  const { form: entries } = readFields(call, {
    form: listOf({ formId: text(), columnVos: listOf(column) }),
  })
  // Ids are compared loosely, since the form may send them as text while the table holds numbers.
  const missing = forms.find(
    ({ id, isRequire }) => isOn(isRequire) && !entries.some(({ formId }) => same(formId, id)),
  )
  if (missing) refuse(`请填写${missing.title}`)
  return entries.map(({ formId, columnVos }) => {
    // A form that is no longer there refuses the whole request, whereas an unknown column is
    // merely dropped below.
    const form = forms.find(({ id }) => same(id, formId)) ?? refuse('表单已更新，请重新填写')
    return {
      formId: form.id,
      columnVos: columnVos.flatMap(({ fieldId, fieldValue }) => {
        const known = form.columns.find(({ id }) => same(id, fieldId))
        if (!known) return []
        // Names and types come from the stored column and only fieldValue from the call, so a
        // caller cannot rename a field or change its type.
        const { id, fieldName, fieldType, dataType, isQuote } = known
        return { fieldId: id, fieldName, fieldType, dataType, isQuote, fieldValue }
      }),
    }
  })
}

const NEW_PRICE = '报价有更新，请确认新的报价'
/** Whoever wants to sign has accepted a former price. */
const isQuotedAnew = ({ state }: KeptRequest) => state === 2

function makerOf(call: Call): number {
  const { merchantId } = call.data
  // A merchantId that was sent has to exist: an unknown one is refused and does not fall back to
  // the default store. The default serves only when none was sent.
  const isAsked = ({ id, isDefault }: { id: number; isDefault?: unknown }) =>
    merchantId ? same(id, merchantId) : isOn(isDefault as number)
  return call.rows(stores).find(isAsked)?.id ?? refuse('商家不存在')
}

export default area(({ get, post, once, platform }) => {
  once('/api/v3/morvane/customized/confirm', (call) => {
    const agreement = { id: call.newId(), uid: call.user.id }
    call.rows(packagingAgreements).push(agreement)
    return agreement.id
  })

  get('/api/v3/morvane/customized/form', (call) => formsOf(call, call.text('code')))
  get(
    '/api/v3/morvane/customized/column',
    ({ rows, data }) => rows(packagingForms).find(({ id }) => same(id, data.formId))?.columns,
  )

  /** What is sent again under the same agreement is the same request, as long as nobody has quoted it. */
  post('/api/v3/morvane/customized/submit', (call) => {
    const { rows, user, number, newId, now } = call
    // The agreement must be the user's own, so nobody can submit under the protocolId of somebody
    // else.
    const agreement = rows(packagingAgreements).find(
      ({ id, uid }) => same(id, call.text('protocolId')) && uid === user.id,
    )
    if (!agreement) return refuse('请先阅读并同意定制服务协议')
    const former = rows(packagingRequests).find(({ protocolId }) => protocolId === agreement.id)
    // Past state 1 the answers stay as they were when quoted, and the caller just gets the id of
    // the known request.
    if (former && former.state !== 1) return former.id
    const formCode = call.text('code')
    const answers = readAnswers(call, formCode)
    // Still in state 1, so the new answers replace the old ones and the id stays the same.
    if (former) {
      former.answers = answers
      return former.id
    }
    const formMerchantId = number('formMerchantId')
    if (formMerchantId && !keeps(call, user, formMerchantId)) refuse('您没有管理该商家的权限')
    const id = newId()
    // The code ends in the id, so two requests made on the same day still differ: id 57 gives a
    // code that ends in 57.
    rows(packagingRequests).push({
      id,
      uid: user.id,
      code: `BJ${dateText(now, 'YMD')}${id}`,
      protocolId: agreement.id,
      formCode,
      merchantId: makerOf(call),
      formMerchantId: formMerchantId || undefined,
      state: 1,
      createDate: dateText(now),
      answers,
      isConfirm: 0,
      toType: 0,
    })
    return id
  })

  get('/api/v3/morvane/customized/list', (call) => foundRequests(call, call.own(packagingRequests)))
  get('/api/v3/morvane/customized/detail', (call) => {
    const request = own(call)
    // Remembers which quotation the buyer has seen; accept compares it with the current one.
    // Reading the detail is therefore a needed step before accepting.
    request.readContent = request.content
    return requestRecord(request, call)
  })
  post('/api/v3/morvane/customized/cancel', (call) => cancel(own(call), call))

  post('/api/v3/morvane/customized/accept', (call) => {
    const request = own(call)
    if (request.state === 3) return
    if (request.state !== 2) refuse('报价状态已变化，请刷新后再试')
    // If the maker changes the price from 100 to 120 while the buyer still looks at 100,
    // readContent holds the old text and the acceptance is refused until the detail is read again.
    if (request.readContent !== request.content) refuse(NEW_PRICE)
    request.state = 3
  })

  // The contract, for both sides, and what comes of it

  get('/api/v3/morvane/customized/contract', (call) => {
    const request = call.rows(packagingRequests).find(({ code }) => code === call.text('code'))
    // Either side may read the contract: the buyer by uid, or a user who keeps the maker's store.
    const isSide =
      request && (request.uid === call.user.id || keeps(call, call.user, request.merchantId))
    if (!isSide) return refuse('合同不存在')
    // State 2 means that a price waits to be accepted, so the answer says so; in state 1 there is
    // no contract to speak of.
    if (request.state < 3) refuse(isQuotedAnew(request) ? NEW_PRICE : '合同不存在')
    return contractRecord(contractOfRequest(platform, request))
  })

  post('/api/v3/morvane/customized/contract', (call) => {
    const request = own(call)
    if (request.toType === 2) return
    // Asked before buyerSigns, because a new quotation also resets isConfirm and toType, and the
    // buyer would otherwise be told to wait for the maker instead of to look at the new price.
    if (isQuotedAnew(request)) refuse(NEW_PRICE)
    if (!buyerSigns(requestRecord(request, call))) refuse('请等待商家确认并签署合同')
    sign(platform, contractOfRequest(platform, request), 2, {
      by: buyerOf(platform, request),
      uploadId: drawnName(call),
    })
    // Set only after sign has gone through, so a failed signature can be tried again; once it is
    // 2, further calls end at the top.
    request.toType = 2
  })

  post('/api/v3/morvane/customized/createOrder', (call) => {
    const request = own(call)
    // A request that already has an orderId skips the check, so a repeated call is not refused for
    // a contract that is long signed.
    if (!request.orderId && !lacksOrder(requestRecord(request, call))) refuse('请先签订合同')
    return orderOfRequest(platform, request)
  })

  // Files

  get('/api/v3/file/multiTerminal', ({ rows, text }) =>
    rows(fileExchanges).find(({ fileId }) => fileId === text('fileId')),
  )
  post('/api/v3/file/multiTerminal', (call) => {
    const { rows } = call
    const { fileId } = readFields(call, { fileId: text('缺少文件编号') })
    const { fileList } = readJson<{ fileList?: unknown[] }>(call.data.file, {})
    if (!Array.isArray(fileList)) return refuse('文件列表有误')
    brief(fileList, 50_000)
    const known = rows(fileExchanges).find((exchange) => exchange.fileId === fileId)
    // The newest list replaces the former one whole; nothing is merged, and each fileId keeps a
    // single row.
    if (known) known.fileList = fileList
    else rows(fileExchanges).push({ fileId, fileList })
  })

  platform.app.get('/outside/packaging/:name', ({ req }) => {
    // Only an ending .pdf is taken off: "box.pdf" gets the title "box".
    const title = decodeURIComponent(req.param('name')).replace(/\.pdf$/, '')
    const document = pdf(
      typeset([
        [title, 22],
        ['1. 文件按 1:1 尺寸绘制，四边各留 3 毫米出血。', 12, 24],
        ['2. 图片不低于 300 像素每英寸，颜色使用四色模式。', 12],
        ['3. 烫金、击凸与局部上光请单独放在一个图层，并标明名称。', 12],
        ['4. 文字转为曲线，或随文件附上字体。', 12],
      ]),
    )
    return new Response(new Uint8Array(document), {
      headers: { 'content-type': 'application/pdf' },
    })
  })
})
