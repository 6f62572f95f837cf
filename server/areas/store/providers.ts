/*
 * Answers a store's questions about the merchants it has recruited and what their sales bring in.
 * Control starts from the stores the call asks for: their codes pick the applications,
 * `salesOfRecruits` turns those into sales, and `figures` adds them up. The details list and its
 * totals share one filter, so both describe the same sales.
 */
import type { ProviderFigures, RecruitedMerchant } from '@/records/provider'
import { same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { area, type Call } from '../../platform'
import { salesOfRecruits, type RecruitedSale } from '../../steps/store/recruits'
import { askedStores } from '../../tables/member/staff'
import { occupations, type KeptApplication } from '../../tables/store/occupations'
import type { KeptProviderOrder } from '../../tables/store/providers'
import { stores } from '../../tables/store/stores'

/** The merchants whom the acting store has recruited: they named its code when they applied. */
function recruited(call: Call): KeptApplication[] {
  const asked = askedStores(call)
  // A store without a code adds nothing here, so an application can't match on a missing code.
  const codes = call
    .rows(stores)
    .flatMap(({ id, erpCode }) => (asked.includes(id) ? (erpCode ?? []) : []))
  // An empty search is part of every title and keeps them all, but an application without a title
  // drops out even then.
  return call
    .rows(occupations)
    .filter(
      ({ parentCode, title }) =>
        !!parentCode && codes.includes(parentCode) && !!title?.includes(call.text('search').trim()),
    )
}

/** Those of one merchant or of all, between two days. */
function asked(call: Call): RecruitedSale[] {
  const { text, data } = call
  // Days are compared as text, year first. An empty `start` lies before every date, and an empty
  // `end` becomes "9", which sorts after any year that begins with 1 or 2.
  return salesOfRecruits(call, recruited(call))
    .filter(
      ({ sellerId, createDate }) =>
        (!data.formMerchantId || same(sellerId, data.formMerchantId)) &&
        createDate.slice(0, 10) >= text('start') &&
        createDate.slice(0, 10) <= (text('end') || '9'),
    )
    .toSorted((a, b) => b.createDate.localeCompare(a.createDate))
}

/**
 * Adds in cents and converts once at the end, so that fractions of a yuan don't pile up rounding
 * errors.
 */
const sum = (orders: KeptProviderOrder[], field: 'money' | 'profit') =>
  yuan(orders.reduce((total, order) => total + cents(order[field]), 0))

const figures = (orders: KeptProviderOrder[]): ProviderFigures => ({
  num: orders.length,
  money: sum(orders, 'money'),
  payMoney: sum(orders, 'profit'),
})

/** A factory that brings other merchants in earns a share of what they sell. */
export default area(({ get }) => {
  get('/manage/v3/morvane/service/provider/page', (call) => {
    const all = recruited(call)
    // Sales are added up only for the merchants on this page. The code shown is built from the id:
    // 42 becomes SJ000042, and an id of more than six digits stays whole.
    const list = call.page(all).map((merchant): RecruitedMerchant => ({
      id: merchant.id,
      logo: merchant.logo,
      title: merchant.title ?? '',
      state: merchant.state ?? 0,
      erpCode: `SJ${String(merchant.id).padStart(6, '0')}`,
      ...figures(salesOfRecruits(call, [merchant])),
    }))
    return { list, total: all.length }
  })

  // The `search` text narrows this total too, because `recruited` reads it from the call.
  get('/manage/v3/morvane/service/provider/profit', (call) =>
    Number(sum(salesOfRecruits(call, recruited(call)), 'profit')),
  )

  get('/manage/v3/morvane/service/provider/details', (call) => {
    const all = asked(call)
    // The seller, the sale amount and `doneTime` are taken off each order before it leaves;
    // `total` counts the filtered sales of all pages.
    return {
      list: call.page(all).map(({ sellerId, money, doneTime, ...order }) => order),
      total: all.length,
    }
  })

  get('/manage/v3/morvane/service/provider/single', (call) => figures(asked(call)))
})
