import { setup } from '../../setup'

export default setup({
  businessMenu: {
    门店经营: [
      ['经营报表', 'bar-chart', '/finance/statement/index', 'sys:pay:config'],
      ['收款记录', 'receipt', '/finance/myReceive/myReceive', 'sys:pay:config'],
      ['进件信息', 'receipt', '/auth/settleInfo/index?supplierId=12', 'sys:pay:config'],
    ],
  },
})
