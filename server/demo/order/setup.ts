import { setup } from '../../setup'

export default setup({
  businessMenu: {
    门店经营: [
      ['订单管理', 'package', '/merchant/order', 'merchant:page'],
      ['核销', 'ticket', '/merchant/write/index', 'merchant:page'],
      ['余额结算', 'credit-card', '/merchant/scanPay', 'merchant:page'],
    ],
  },
})
