/*
 * Sets one config switch as a number and one parameter as text, and offers promotion pages to try
 * whose links carry no query, so none depends on a record.
 */
import { setup } from '../../setup'

export default setup({
  config: { IS_secondary_members: 1 },
  // By bank card.
  parameters: { OPEN_WITHDRAWAL_METHOD: '3' },
  toTry: {
    销售业绩: '/promote/performance/index/index',
    品牌推荐官: '/promote/recommend/index',
    成交订单: '/promote/balance/balance',
    商户流水明细: '/promote/withdrawal/incomeBusiness/incomeBusiness',
    添加银行卡: '/promote/withdrawal/addcard/addcard',
    合伙人套餐: '/promote/package/index',
    开店助手套餐: '/promote/shop/index',
    本月收入示例: '/promote/income/income',
    APP下载指引: '/promote/download/index',
  },
})
