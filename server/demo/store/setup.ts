/*
 * Adds reports, receipts and the pages for certification and payment to the business menu.
 */
import { setup } from '../../setup'

/**
 * The group 门店经营 is spelled as in the order and product setups. The fourth text is optional: the
 * guide, company and station entries go without one.
 */
export default setup({
  businessMenu: {
    门店经营: [
      ['经营报表', 'bar-chart', '/finance/statement/index', 'sys:pay:config'],
      ['收款记录', 'receipt', '/finance/myReceive/myReceive', 'sys:pay:config'],
    ],
    认证与收款: [
      ['新手指南', 'compass', '/auth/guide/index'],
      ['企业信息', 'classical-building', '/auth/companySuccess/success'],
      ['特殊资质', 'scroll', '/auth/companyType/companyType', 'merchant:page'],
      ['驿站认证', 'house-with-garden', '/auth/merchant/index'],
      ['支付认证', 'credit-card', '/auth/appletAuth/index', 'merchant:page'],
      ['支付渠道', 'gear', '/auth/paymentSet/index', 'merchant:page'],
      ['进件信息', 'clipboard', '/auth/settleInfo/index?supplierId=12', 'merchant:page'],
      ['开通小程序', 'mobile-phone', '/auth/applet/index', 'merchant:page'],
      ['小程序资料', 'mobile-phone-with-arrow', '/auth/wxstep/wxstep', 'merchant:page'],
    ],
  },
})
