const goods = { page: 1, limit: 10, orgType: 6 }

/** What the home tab shows, and where it comes from: asked for before the tab's own script is here. */
export const homeLists = {
  bannerList: ['/api/banner', { code: 'index' }],
  productBannerList: ['/api/banner', { code: 'product_banner' }],
  sellWellProduct: ['/api/v3/morvane/product/list', { ...goods, attr: 'sell_well' }],
  presellProduct: ['/api/v3/morvane/product/list', { ...goods, isPresale: 1 }],
  contentList: ['/api/content/list', { page: 1, limit: 10 }],
  merchantBannerList: ['/api/banner', { code: 'merchantBanner' }],
} satisfies Record<string, [path: string, query: object]>
