/*
 * Builds the contract of a packaging request from the request itself and from what has been worded
 * in the kept contract. `contractOfRequest` gets the contract and fills in its sides, `termsOf`
 * lays the kept words over standard terms, and `packagingContractFile` turns the result into
 * clauses for the document. Terms are worked out anew on each call; the contract holds only the
 * words that differ, under the code of their term.
 */
import type { ContractTerm } from '@/records/packaging'
import { readJson, same } from '@/rules/loose'
import { deliverOf, quotationOf } from '@/rules/packaging/quotation'
import { people } from '../../people'
import type { Platform } from '../../platform'
import type { KeptRequest } from '../../tables/packaging/keptRequest'
import { packagingRequests } from '../../tables/packaging/requests'
import { certificationOf } from '../../tables/store/certifications'
import type { KeptContract } from '../../tables/store/contracts'
import { contractFile, contractOn, nameOfStore, templateOf } from '../store/signing'
import { goodsOf } from './orders'
import { requestRecord } from './requests'

/** The sales contract of a request for packaging: its terms, its sides and its document. */

export function contractOfRequest(platform: Platform, request: KeptRequest): KeptContract {
  const contract = contractOn(platform, templateOf('dzht'), { requestId: request.id })
  const date = request.quoteDate ?? request.createDate
  const { toType } = request
  // `toType` tells how far the contract has come: 1 fills the store's side, 2 the buyer's as well.
  // `??=` leaves a side that is already there alone, so a later change of name or quote date does
  // not alter it.
  if (toType > 0) contract.first ??= { by: nameOfStore(platform, request.merchantId), date }
  if (toType > 1) contract.second ??= { by: buyerOf(platform, request), date }
  return contract
}

/** He buys as what he was certified as: the company that employs him is no party to it. */
export const buyerOf = ({ rows }: Platform, { uid }: KeptRequest): string => {
  const buyer = rows(people).find(({ id }) => id === uid)
  const certified = certificationOf({ rows }, { bindType: 1000, bindId: uid })
  const title = certified?.title || certified?.user?.name
  // Only a certification in state 2 with a title or name counts; otherwise the buyer's real name,
  // nickname and at last his number are tried, so uid 7 without any of them becomes 客户7.
  return (same(certified?.state, 2) && title) || buyer?.realName || buyer?.nickName || `客户${uid}`
}

export const requestOfContract = ({ rows }: Platform, { requestId }: KeptContract) =>
  rows(packagingRequests).find(({ id }) => id === requestId)

/** What its maker can word before anybody signs. */
export function termsOf(platform: Platform, request: KeptRequest): ContractTerm[] {
  // This also fills in missing sides of the contract, so reading the terms can change the record.
  const { terms = {} } = contractOfRequest(platform, request)
  const record = requestRecord(request, platform)
  const text = (code: string, name: string, value: string): ContractTerm => ({
    type: 'string',
    code,
    name,
    value,
  })
  // These are the defaults. A `code` is the key of the kept words, so renaming one would lose what
  // was worded under it. The date follows the current day until it is worded.
  const standard: ContractTerm[] = [
    text('date', '签订日期', platform.today()),
    text('place', '交货地点', '需方指定地址'),
    {
      type: 'radio',
      code: 'freight',
      name: '运费承担',
      value: '供方承担',
      nodes: ['供方承担', '需方承担', '双方各半'],
    },
    {
      type: 'nodes',
      code: 'quality',
      name: '质量约定',
      child: [
        text('standard', '验收标准', '以需方签样为准'),
        { type: 'radio', code: 'spare', name: '备品', value: '1%', nodes: ['无', '1%', '2%'] },
      ],
    },
    {
      type: 'table',
      code: 'goods',
      name: '产品明细',
      child: [
        { type: 'string', code: 'name', name: '产品名称' },
        { type: 'string', code: 'quantity', name: '数量' },
      ],
      value: goodsOf(record).map(({ title, quantity }) => ({
        name: title,
        quantity: String(quantity),
      })),
    },
  ]
  return standard.map((term) => worded(term, terms[term.code]))
}

/** A term with what its maker has put into it. */
function worded(term: ContractTerm, value: unknown): ContractTerm {
  // Only undefined keeps the default; an empty text counts as an answer and replaces it.
  if (value === undefined) return term
  if (term.type === 'table') return { ...term, value: readJson(value, term.value) }
  if (term.type !== 'nodes') return { ...term, value: String(value) }
  // A group keeps its answers as one object by the codes of its children: `{"spare":"2%"}` changes
  // the spare parts and leaves the acceptance standard at its default.
  const values = readJson<Record<string, unknown>>(value, {})
  return { ...term, child: term.child?.map((child) => worded(child, values[child.code])) }
}

/**
 * Groups recurse and tables join their columns, so a row of 彩盒 and 500 reads 产品明细：彩盒 × 500.
 */
function clauseOf({ type, name, value, child = [] }: ContractTerm): string {
  if (type === 'nodes') return `${name}：${child.map(clauseOf).join('；')}`
  if (typeof value === 'string') return `${name}：${value}`
  const rows = (value ?? []).map((row) => child.map(({ code }) => row[code]).join(' × '))
  return `${name}：${rows.join('；')}`
}

/** Its document, or nothing when the contract is about something else. */
export function packagingContractFile(
  platform: Platform,
  contract: KeptContract,
): Promise<Buffer> | undefined {
  const request = requestOfContract(platform, contract)
  if (!request) return undefined
  const record = requestRecord(request, platform)
  const { deliveryDate, type, stages } = deliverOf(record)
  // Stages count from 0 but read from 1: the first becomes 第1期.
  const parts = stages.map(
    ({ payDate, amount }, index) => `第${index + 1}期${payDate}付￥${amount}`,
  )
  return contractFile(platform, contract, {
    parties: [nameOfStore(platform, request.merchantId), buyerOf(platform, request)],
    clauses: [
      `合同总价：￥${quotationOf(record)?.amount ?? 0}；交货日期：${deliveryDate}。`,
      `付款方式：${same(type, 1) ? '全款' : parts.join('，')}。`,
      ...termsOf(platform, request).map(clauseOf),
    ],
  })
}
