import { sendAhead } from '@/kit/network'
import type { Query } from '@/kit/pages'
import type { Config } from '@/records/config'
import type { User } from '@/records/user'
import { isOn, readJson } from '@/rules/loose'
import { getStorage } from '@/utils/request/storage'
import { requestOf, type Data } from '@/utils/request/wire'

/** What the most opened pages ask for first: it leaves while their code is still on its way. */

type FirstCall = [path: string, query: Data]

const goods = { page: 1, limit: 10, orgType: 6 }

/** What the home tab shows, and where it comes from. */
export const homeLists = {
  bannerList: ['/api/banner', { code: 'index' }],
  productBannerList: ['/api/banner', { code: 'product_banner' }],
  sellWellProduct: ['/api/v3/morvane/product/list', { ...goods, attr: 'sell_well' }],
  presellProduct: ['/api/v3/morvane/product/list', { ...goods, isPresale: 1 }],
  contentList: ['/api/content/list', { page: 1, limit: 10 }],
  merchantBannerList: ['/api/banner', { code: 'merchantBanner' }],
} satisfies Record<string, FirstCall>

/** The blocks of a mall page, each of which may ask for more. */
export const mallTemplate: FirstCall = ['/api/template/getTemplate', { page: 'index' }]

/** Whoever sells in a small shop of his own is told its prices. */
export const productCall = ({ id, merchantId }: Query): FirstCall => {
  const user = getStorage<User | ''>('userInfos')
  const shopId = user ? user.listShopBase?.[0]?.id : undefined
  return ['/api/product/detail', { id, merchantId, shopId }]
}

const firstCalls: Record<string, (query: Query) => FirstCall[]> = {
  'pages/index/index': () => Object.values(homeLists),
  // Some tenants show a member card in its place.
  'pages/shop/index': () =>
    isOn(readJson<Config>(getStorage('configRes'), {}).only_show_card) ? [] : [mallTemplate],
  'product/detail/detail': (query) => [productCall(query)],
  'merchant/merchantDetail/index': ({ id }) => [['/api/merchant/detail', { id }]],
  'topic/content/content': ({ id }) => [['/api/content/detail', { id }]],
}

/** Asks for what a page will show; without a token there is nobody to answer. */
export function askAhead(route: string, query: Query, token: string) {
  const calls = (token && firstCalls[route]?.(query)) || []
  return calls.map(([path, data]) => sendAhead(requestOf({ method: 'GET', path, data }, token)))
}
