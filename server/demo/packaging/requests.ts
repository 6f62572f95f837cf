/*
 * Builds the packaging requests of the demo, with their answers and quotations, from short rows
 * and from the orders that carry a `requestId`. Both ways start with `made`, which fills in the
 * forms through `smart` and `answers`; `record` then gives the request the shape that the
 * quotation rules read. Open requests get prices worked out by `quoted`, while those behind an
 * order take over its money and stages in `quotedAs`. The orders come from the platform's table
 * and are the source: a new packaging order brings its request along.
 */
import type { AnswerEntry, PackagingRequest } from '@/records/packaging'
import { isOn } from '@/rules/loose'
import { cents } from '@/rules/money'
import {
  blocksOf,
  builtQuotation,
  deliverOf,
  firstLines,
  linesTotal,
  quantityOf,
} from '@/rules/packaging/quotation'
import type { Platform } from '../../platform'
import { OUTSIDE } from '../../table'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { formCodes, packagingForms } from '../../tables/packaging/forms'
import type { KeptRequest } from '../../tables/packaging/keptRequest'

/**
 * Matched by place to the columns of the third smart form, so the sequence matters.
 */
const COMPANY = [
  '晴川文化有限公司',
  '杭州市西湖区文三路 90 号',
  '苏雨晴',
  '13800000003',
  'su@qingchuan.test',
]
const ADDRESS = {
  id: 1,
  name: '苏雨晴',
  phone: '13800000003',
  region: '浙江省,杭州市,西湖区',
  address: '浙江省 杭州市 西湖区 ',
  house: '文三路 90 号 6 幢',
}
const DRAWING = {
  name: '礼盒刀版图.pdf',
  size: 1_363_149,
  path: `${OUTSIDE}/outside/packaging/礼盒刀版图.pdf`,
}

/**
 * `smart` writes these in the same sequence, after a fixed first column.
 */
type Goods = [name: string, quantity: number, size: string, material: string, print: string]
/** A state, who asks, whom, how long ago, for what; `signed` says how far its contract is. */
type Row = [
  state: KeptRequest['state'],
  uid: number,
  daysAgo: number,
  goods: Goods[],
  more?: Partial<KeptRequest>,
]

const giftBox: Goods = ['明前龙井礼盒', 500, '320×240×90', '灰板裱特种纸', '四色印刷,烫金']
const bag: Goods = ['手提袋', 500, '350×260×100', '350克白卡', '专色印刷']
const carton: Goods = ['运输纸箱', 200, '600×400×350', '五层瓦楞', '专色印刷']

/**
 * Ids count up from 7201 by place, and the packaging orders use 7212 to 7215. A twelfth row here
 * would get 7212 and clash with the first of them.
 */
const asked: Row[] = [
  [1, 1003, 1, [giftBox, bag], { formMerchantId: 0 }],
  [2, 1003, 3, [giftBox]],
  [3, 1003, 5, [bag, carton]],
  [3, 1003, 6, [giftBox, carton], { isConfirm: 1, toType: 1 }],
  [0, 1003, 20, [carton]],
  // Before whatever is asked for now.
  [1, 1101, 0.01, [carton]],
  [2, 1102, 2, [bag]],
]

/** Answers to the forms of a kind, column by column. */
function answers(platform: Platform, code: string, values: string[][][]): AnswerEntry[] {
  // Forms and values are paired by position among the forms of this code, not by id.
  const forms = platform.rows(packagingForms).filter((form) => form.code === code)
  // A form without values gets no answers, and values beyond the last form are dropped.
  return forms.flatMap(({ id: formId, columns }, index) =>
    (values[index] ?? []).map((answer) => ({
      formId,
      columnVos: answer.map((fieldValue, place) => {
        // An answer may be shorter than the form's columns, but one with more values fails here.
        const { id: fieldId, fieldName, fieldType, dataType, isQuote } = columns[place]!
        return { fieldId, fieldName, fieldType, dataType, isQuote, fieldValue }
      }),
    })),
  )
}

/**
 * The outer list goes by form, the next by answer, the innermost by column. The date lies thirty
 * days after the request: asked 3 days ago, it is `daysAgo(-27)`.
 */
const smart = (platform: Platform, goods: Goods[], daysAgo: number) =>
  answers(platform, formCodes.smart, [
    goods.map(([name, quantity, size, material, print]) => [
      '礼盒',
      name,
      String(quantity),
      size,
      material,
      print,
    ]),
    [
      [
        platform.daysAgo(daysAgo - 30).slice(0, 16),
        JSON.stringify(ADDRESS),
        JSON.stringify([DRAWING]),
        '',
      ],
    ],
    [COMPANY],
  ])

/** A quotation for a request: so much for a piece of each thing that is priced. */
function quoted(request: PackagingRequest): string {
  // The loop writes prices into these very objects, so it has to run before the total and the
  // quotation are made of them.
  const blocks = blocksOf(request)
  for (const answer of blocks.flatMap(({ answerList }) => answerList)) {
    const quantity = quantityOf(answer.answerList)
    // Answers without a quantity are not priced.
    if (!quantity) continue
    for (const column of answer.answerList.filter(({ isQuote }) => isOn(isQuote)))
      column.priceList = firstLines(column).map((line, index) => {
        // The first price line costs 1.8 a piece and each further one 0.35, so 500 pieces make 900
        // and 175.
        const unit = index ? 0.35 : 1.8
        return { ...line, unit, amount: cents(unit * quantity) / 100 }
      })
    answer.amount = linesTotal(answer.answerList)
  }
  // Added up in cents, so that fractions don't drift.
  const total =
    blocks
      .flatMap(({ answerList }) => answerList)
      .reduce((sum, { amount }) => sum + cents(amount), 0) / 100
  const deliver = deliverOf(request)
  deliver.stages = deliver.stages.map((stage) => ({ ...stage, payDate: deliver.deliveryDate }))
  return JSON.stringify(builtQuotation(blocks, deliver, total))
}

/** What an order was quoted at, so that both say the same. */
function quotedAs(request: PackagingRequest, order: KeptOrder): string {
  // Nothing is calculated from unit prices here. The order's money becomes the amount of the first
  // thing, of its single price line and of the whole; this needs at least one priced column.
  const blocks = blocksOf(request)
  const [goods] = blocks[0]!.answerList
  goods!.amount = order.money
  const material = goods!.answerList.find(({ isQuote }) => isOn(isQuote))!
  material.priceList = [{ ...firstLines(material)[0]!, amount: order.money }]
  const deliver = deliverOf(request)
  deliver.type = order.stages ? 2 : 1
  const quotation = builtQuotation(blocks, deliver, order.money)
  // Rounded down to hundredths, with the last stage taking the rest: three stages give 33.33,
  // 33.33 and 33.34. `toFixed` removes the floating-point tail of the subtraction.
  const rate = Math.floor(10_000 / (order.stages?.length ?? 1)) / 100
  quotation.forms.at(-1)!.deliver!.stages = (order.stages ?? []).map(
    ({ payAmount }, index, all) => ({
      title: `第${index + 1}期`,
      state: index + 1,
      payDate: deliver.deliveryDate,
      rate: index === all.length - 1 ? Number((100 - rate * index).toFixed(2)) : rate,
      amount: payAmount,
    }),
  )
  return JSON.stringify(quotation)
}

/** Requests in every state, and those that the packaging orders were made of. */
export function requestRows(platform: Platform): KeptRequest[] {
  const formVos = platform.rows(packagingForms)
  const record = (request: Omit<KeptRequest, 'content'>) =>
    ({
      ...request,
      text: JSON.stringify(request.answers),
      formVos: formVos.filter(({ code }) => code === request.formCode),
    }) as PackagingRequest
  // The code joins id, a zero and uid: 7201 and 1003 give BJ720101003.
  const made = (id: number, uid: number, daysAgo: number, goods: Goods[]) => ({
    id,
    uid,
    code: `BJ${id}0${uid}`,
    protocolId: '',
    formCode: formCodes.smart,
    merchantId: 13,
    createDate: platform.daysAgo(daysAgo),
    answers: smart(platform, goods, daysAgo),
    isConfirm: 0 as const,
    toType: 0 as const,
  })

  // `more` is spread last and so overrides the defaults of `made`. Below state 2 there is neither
  // content nor quote date; the others were quoted half a day after asking.
  const open = asked.map(([state, uid, daysAgo, goods, more], index): KeptRequest => {
    const request = { ...made(7201 + index, uid, daysAgo, goods), state, ...more }
    if (state < 2) return request
    return {
      ...request,
      content: quoted(record(request)),
      quoteDate: platform.daysAgo(daysAgo - 0.5),
    }
  })
  // An empty list drops orders that have no request.
  const ordered = platform.rows(orders).flatMap((order): KeptRequest | [] => {
    if (!order.requestId) return []
    const [line] = order.products
    const goods: Goods = [line!.title, line!.quantity, '300×200×80', '灰板裱特种纸', '四色印刷']
    const request = {
      ...made(order.requestId, order.uid, 45, [goods]),
      state: 4 as const,
      isConfirm: 1 as const,
      toType: 2 as const,
      merchantId: order.merchantId,
      orderId: order.id,
      quoteDate: platform.daysAgo(44),
    }
    return { ...request, content: quotedAs(record(request), order) }
  })
  return [...ordered, ...open]
}
