import { setup } from '../../setup'

export default setup({
  businessMenu: {
    客户与团队: [['报价管理', 'receipt', '/order/packagePriceListManage/index', 'merchant:page']],
  },
})
