/*
 * Ties the module names of mall blocks to the component that draws them and the loader that
 * fetches their data, for two mall pages. mallTab is the full table; secondMall is derived from it
 * while the module is evaluated, as kind() copies the entry of a given name and lays that page's
 * changes over it. An edit in mallTab therefore reaches secondMall too, except in fields replaced
 * there. Names passed to kind() have to exist in mallTab: the type check doesn't cover them, and
 * an unknown one would spread undefined and leave an entry without module, draw or load.
 */
import { isShown, SHOW_PAGE, type BlockKind } from '@/composables/mall/mallBlocks'
import type { Block } from '@/records/block'
import { activities } from '@/rules/activity/activities'
import ActivityStrip from './activity-strip.vue'
import Banner from './banner.vue'
import Card from './card.vue'
import Coupon from './coupon.vue'
import District from './district.vue'
import Exclusive from './exclusive.vue'
import ExpertsRecommend from './expertsRecommend.vue'
import Homecolumn from './homecolumn.vue'
import * as load from './loaders'
import MarketDistrict from './marketDistrict.vue'
import Material from './material.vue'
import Merchant from './merchant.vue'
import Merge from './merge.vue'
import PCategoryList from './pCategoryList.vue'
import PopAd from './popAd.vue'
import ProductStrip from './product-strip.vue'
import Recommend from './recommend.vue'
import RedEnvelopes from './redEnvelopes.vue'
import Search from './search.vue'
import Single from './single.vue'
import SpecialTopic from './specialTopic.vue'
import Suppliers from './suppliers.vue'

/**
 * Second argument for the product loaders: path replaces their usual address, and what remains,
 * orgType, joins the query. Both count only for an ordinary store, as a small shop is asked at its
 * own address without them. On the second page "recommend" brings its own loader and so drops
 * them.
 */
const BRAND_GOODS = { path: '/api/v3/morvane/product/list', orgType: 6 }
/**
 * Hands on the very array it gets, hidden blocks included and in the same order.
 */
const everyBlock = (blocks: Block[]) => blocks
/**
 * Judges each block by itself: of three with the middle one hidden, the first and third remain.
 * None shown gives an empty array.
 */
const shownBlocks = (blocks: Block[]) => blocks.filter(isShown)
/**
 * The first block decides for the whole list: shown then hidden keeps both, hidden then shown
 * keeps neither. The test of blocks[0] comes before isShown so that an empty list gives an empty
 * array instead of a call with undefined.
 */
const allWithTheFirst = (blocks: Block[]) => (blocks[0] && isShown(blocks[0]) ? blocks : [])

/**
 * The mall tab's kinds of blocks, each with what loads it and what draws it, in the order of loading;
 * where it is drawn is the template's matter. Kinds that are missing here draw nothing.
 */
export const mallTab: (BlockKind | typeof SHOW_PAGE)[] = [
  { module: 'ad', draw: Banner, load: load.banners, pick: everyBlock, place: 'own' },
  { module: 'search_frame', draw: Search, load: load.settings },
  { module: 'member_card', draw: Card, load: load.settings },
  {
    module: 'home_pop_up_ads',
    draw: PopAd,
    load: load.firstBanner,
    isLasting: true,
    isAbove: true,
    place: 'first',
  },
  { module: 'king_kong_district', draw: District, load: load.settings },
  SHOW_PAGE,
  { module: 'marketing_plugin', draw: MarketDistrict, load: load.settings },
  { module: 'coupon', draw: Coupon, load: load.coupons },
  { module: 'group_buy', draw: Merge, load: load.bundles, isAside: true },
  { module: 'experts_recommend', draw: ExpertsRecommend, load: load.settings },
  { module: 'doctor', draw: Exclusive, load: () => true },
  { module: 'homecolumn', draw: Homecolumn, load: load.tiles, pick: allWithTheFirst, place: 'own' },
  {
    module: 'hot_money',
    draw: ProductStrip,
    load: load.products({ attr: 'sell_well' }),
    isLasting: true,
  },
  { module: 'group', draw: ActivityStrip, load: load.activityStrip(activities.community) },
  {
    module: 'recommend',
    draw: Recommend,
    load: load.recommended({ code: 'pinpai' }, BRAND_GOODS),
    isLasting: true,
  },
  {
    module: 'member',
    draw: ProductStrip,
    load: load.products({ isLimitVip: 1 }, BRAND_GOODS),
    isLasting: true,
  },
  { module: 'single_product', draw: Single, load: load.singleProducts, isLasting: true },
  { module: 'New_customers', draw: ActivityStrip, load: load.activityStrip(activities.newcomers) },
  { module: 'joingroup', draw: ActivityStrip, load: load.activityStrip(activities.group) },
  {
    module: 'supplier_premium',
    draw: ProductStrip,
    load: load.supplierProducts,
    isLasting: true,
    needs: 'is_open_supply_chain',
  },
  { module: 'seckill', draw: ActivityStrip, load: load.activityStrip(activities.seckill) },
  { module: 'bargain', draw: ActivityStrip, load: load.activityStrip(activities.bargain) },
  { module: 'special', draw: SpecialTopic, load: load.topicsWithProducts, isLasting: true },
  {
    module: 'chosen',
    draw: ProductStrip,
    load: load.products({ attr: 'boutique' }),
    isLasting: true,
  },
  {
    module: 'new_arrivals',
    draw: ProductStrip,
    load: load.products({ attr: 'news' }),
    isLasting: true,
  },
  {
    module: 'p_list',
    draw: PCategoryList,
    load: load.categoryProducts(),
    isLasting: true,
    pick: shownBlocks,
    place: 'first',
  },
  {
    module: 'red_envelopes',
    draw: RedEnvelopes,
    load: load.redEnvelope,
    isAside: true,
    isAbove: true,
    place: 'first',
  },
  { module: 'sup_recommend', draw: Suppliers, load: load.suppliers, isLasting: true },
  { module: 'material_template', draw: Material, load: load.materials, isLasting: true },
  { module: 'merchant_template', draw: Merchant, load: load.chosenStores, isLasting: true },
]

/** One of these kinds as another page uses it, with what is different there. */
const kind = (module: string, changes: Partial<BlockKind> = {}): BlockKind => ({
  ...mallTab.find((each): each is BlockKind => each !== SHOW_PAGE && each.module === module)!,
  ...changes,
})

/**
 * Turns a kind that draws several blocks into one for a single block. The explicit undefined
 * matters: spread over the copied entry it removes the pick of "ad" and "homecolumn", whereas
 * leaving the key out would keep it. "p_list" isn't given this and so keeps shownBlocks. The const
 * assertion holds place to the literal 'first' instead of any string.
 */
const first = { pick: undefined, place: 'first' } as const

/** The second mall page: fewer kinds, each drawn once, in an order of its own. */
export const secondMall: (BlockKind | typeof SHOW_PAGE)[] = [
  kind('home_pop_up_ads'),
  kind('king_kong_district', { load: load.tileGrid }),
  kind('ad', { ...first, isLasting: true }),
  kind('homecolumn', { ...first, load: load.threePictures }),
  kind('New_customers'),
  kind('joingroup', { load: load.activityStrip(activities.group, { dayType: 1 }) }),
  kind('supplier_premium'),
  kind('seckill'),
  kind('bargain'),
  kind('special', { load: load.topics }),
  kind('chosen'),
  kind('new_arrivals'),
  kind('hot_money'),
  kind('group'),
  kind('recommend', { load: load.recommended({}) }),
  kind('single_product'),
  kind('p_list', { load: load.categoryProducts('/api/shopProduct/list') }),
  kind('red_envelopes'),
  kind('sup_recommend'),
].map((each) => ({ ...each, place: 'first' }))
