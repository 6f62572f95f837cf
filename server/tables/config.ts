/*
 * Holds the tenant's settings as a single row. Switches come as numbers or as strings, and '0' is
 * true in a plain JavaScript test, so a reader has to compare values and not just ask for truth.
 * Colours, wallet and shop layout are JSON strings to be parsed; the service guarantees are lists
 * parted by ";", the order types by ",". The settings of the `setups` are spread last: they
 * override a key of the same name above, and a later setup overrides an earlier one.
 */
import type { Config } from '@/records/config'
import { setups } from '../setups'
import { OUTSIDE, table } from '../table'

/**
 * The path goes without a leading slash and may name a folder, as 'banner/share.png' does.
 */
const picture = (path: string) => `${OUTSIDE}/static/${path}`
/**
 * Makes one string in which each line is a paragraph of its own, with nothing between them. The
 * lines go in as they stand, so they may hold markup themselves.
 */
const paragraphs = (...lines: string[]) => lines.map((line) => `<p>${line}</p>`).join('')

/**
 * Handed out as one JSON string in `mainColor`. The names keep their two dashes, the form of CSS
 * custom properties, so a page can set them as they are.
 */
const colours = {
  '--main': '#036eb7',
  '--mina': '#036eb7',
  '--submain': '#29bdff',
  '--textbg': '#d2edff',
  '--combg': '#fff',
  '--hyjbg': '#fff4e8',
  '--probg': '#fff',
  '--red': '#fe0419',
  '--black': '#201d1d',
  '--fff': '#fff',
  '--vip': '#e6b422',
}

/** The settings of the one demo tenant, numbers and texts mixed as the platform hands them out. */
export const configuration = table<Config>(
  'configuration',
  () => [
    {
      CONFIG_PROJECT_TITLE: 'Morvane云平台',
      CONFIG_PROJECT_LOGO: picture('morvane.png'),
      CONFIG_SERVICE_HOT_MOBILE: '400-000-0088',
      mainColor: JSON.stringify(colours),
      company_permit: '食品经营许可证 JY13301000000088，医疗器械经营备案 浙杭械备20230088',
      share_pic: picture('banner/share.png'),
      contact_text: '工作日 9:00-18:00 在线',

      Many_Store: '1',
      User_Limit_Store: 0,
      Is_Store_Price_Stock: '0',
      Index_Store_Confirm: 0,

      show_membership_price: 1,
      is_visible_for_members: '0',
      is_open_purchase_price: 0,
      is_open_shop: '1',
      is_open_comments: 1,
      is_show_supplier: '1',
      is_show_coupons: 1,
      is_show_group_btn: 1,
      is_open_supply_chain: 1,
      Product_Sort_ico: '0',
      iosPassed: '1',
      b2c_service_guarantee: '正品保障;七天无理由;48小时发货;破损包赔',
      o2o_service_guarantee: '门店直供;随时可退;售后无忧',
      'Product_Foot-Diy': `<p><img src="${picture('banner/service.png')}" style="width:100%"></p>`,

      Free_Shipping: '99',
      Express_Fee: 8,
      Min_Order_Money: '1',
      is_open_wallet: JSON.stringify({ isOpenWallet: 1 }),
      is_open_OfflinePayment: 1,
      Is_Open_Point_Order: 1,
      Limit_Order_Type: '1,5,17,18',
      Deduction_Ratio: '100',
      is_open_invoice: 1,
      isRefund: '1',
      is_open_multiple_refund: 1,
      PREPAYMENT_CONTENT: paragraphs(
        '选择预付款时先付首期，其余各期在发货前按月支付。',
        '未发货前可随时申请退回已付款项。',
      ),

      open_community_video: 1,
      is_show_create_btn: '1',
      is_open_integralTask: 0,
      INTEGRAL_EXPLANATION_CONFIG: paragraphs('每日签到、下单都能得积分，100积分可抵1元。'),
      LOTTERY_TOAST: '谢谢惠顾',
      CONFIG_WITHDRAW_Min: '10',
      show_merchant_promotional_video: 1,
      shop_config: JSON.stringify({ displayStyle: '1', lineNumber: '2' }),

      merchant_settlement_agreement: paragraphs(
        '入驻商家须提供真实有效的营业执照与品牌授权。',
        '平台在三个工作日内完成审核，结果以短信通知。',
        '商家对所售商品的质量、发货与售后负责。',
      ),
      package_about: paragraphs(
        '智能包装为每件商品配上唯一编码的感应芯片，消费者用手机轻触即可验真、溯源。',
        '从选型、报价、签约到交付，全程在线完成。',
      ),
      package_price_about: paragraphs('报价含材料、印刷与芯片写码，不含运费；数量越多单价越低。'),
      package_xieyi: paragraphs(
        '提交定制需求即表示同意由包装厂按所填规格报价。',
        '签约付款后开始生产。',
      ),
      Head_Agreement: paragraphs(
        '代言人须年满十八周岁，如实介绍自己用过的商品，并遵守平台推广规范。',
        '推广奖励以订单完成后的结算为准，退款订单不计奖励。',
      ),
      Head_agreement_produnctId: 2209,
      OPEN_GROUP: paragraphs('添加客服后邀请进群，群内每周发布新品与团购。'),
      ...Object.assign({}, ...setups.map(({ config }) => config)),
    },
  ],
  { settings: true },
)
