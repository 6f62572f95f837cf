import { setup } from '../../setup'

export default setup({
  toTry: {
    充值卡激活: '/wallet/rechargeCard/index',
    活动提醒: '/mine/remind/remind',
    我的发票: '/invoice/mine/index',
  },
})
