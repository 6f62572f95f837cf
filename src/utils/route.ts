import type { Loose } from '@/records/loose'
import {
  getRequest,
  pay,
  payOrder,
  postRequest,
  report,
  type Data,
  type PaymentEnd,
} from '@/utils/request'

/** Server paths that have a name of their own. */
const get =
  (path: string) =>
  <T = unknown>(data?: Data) =>
    getRequest<T>(path, data)
const post =
  (path: string) =>
  <T = unknown>(data?: Data) =>
    postRequest<T>(path, data)

export const getCategory = get('/api/category/list')
export const getConfing = (loading = false) => getRequest('/api/config', {}, loading)
export const getHomeTemplateConfig = get('/api/template/getTemplate')
export const getMerchant = get('/api/merchant/list')
export const getMerdetail = get('/api/merchant/detail')
export const getParams = get('/api/code/params')
export const getBanner = get('/api/banner')
export const getProductList = get('/api/product/list')
export const getShopeList = get('/api/shopProduct/list')
export const getAcitve = get('/api/activity/list')
export const getAcitveNew = get('/api/activity/listNew')
export const addActivityRemind = post('/api/activity/remind')
export const cancelActivityRemind = post('/api/activity/cancel/remind')
export const getSpecial = get('/api/special/list')
export const addShopCart = get('/api/purchase/cart')

/** The wallet: its balance, the offers to recharge it, a recharge to be paid, and its ledger. */
export const extendNew = post('/api/rrLogs/extendNew')
export const balance = get('/api/rrLogs/list')
export const remainder = post('/api/rrLogs/rechargeDecision')
export const balanceLogs = post('/api/rrLogs/balanceLogs')
export const balanceStare = post('/api/rrLogs/check')

/** A membership to be paid. */
export const vip = post('/api/levelStrategy/buyNowStrategy')
export const vipCheck = post('/api/levelStrategy/check')
export const membersPay = post('/api/members/weixin/pay')

/** Pays a recharge of the wallet. */
export function balancePay(id: Loose, status: Loose = 4): Promise<PaymentEnd> {
  const poll = { path: '/api/rrLogs/check', every: 1000, answers: 5, text: '正在充值' }
  return pay({
    path: '/api/members/weixin/pay',
    data: { id, status },
    covered: { ...poll, data: { strategyId: id } },
    paid: { ...poll, data: { logsId: id } },
  })
}

/** Pays a membership. */
export const vipPay: typeof payOrder = (id, how) => payOrder(id, how)

interface Share {
  /** 1 to a chat, 2 to the timeline. */
  type: 1 | 2
  page: string
  /** What is shared: 1 a product; 6, 7 and 9 activities with "activity_product" as `bindId`. */
  shareInfoType: number
  bindId: Loose
  uid?: Loose
  shopId?: Loose
  merchantId?: Loose
}

/** Records that a product or an activity was shared; nobody waits for it. */
export function share({ uid, shopId, merchantId, ...record }: Share): void {
  void report('/api/recordShare', {
    ...record,
    uid: uid || undefined,
    shopId: shopId || undefined,
    merchantId: merchantId || undefined,
  })
}
