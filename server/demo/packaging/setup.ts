/*
 * Adds the packaging pages to the business menu and two banners under `dzxd`; the chip entry's
 * link names 13, the merchant of the packaging orders.
 */
import { setup } from '../../setup'

export default setup({
  businessMenu: {
    客户与团队: [
      ['报价管理', 'receipt', '/order/packagePriceListManage/index', 'merchant:page'],
      ['定制订单', 'package', '/order/packageListManage/index', 'merchant:page'],
      ['芯片采购', 'shopping-cart', '/order/packageList/index?formMerchantId=13', 'merchant:page'],
    ],
  },
  banners: {
    dzxd: [
      ['film/smart-packaging', 3, 'merchant/merchantList/index?packageType=zn'],
      ['film/factory-price', '9', '601', '礼盒彩盒'],
    ],
  },
})
