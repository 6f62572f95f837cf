import { setup } from '../../setup'

export default setup({
  config: { is_only_show_vipInfo: 0 },
  // A coupon that was given away waits so many hours for whom it is for.
  parameters: { COUPON_SETTING_INFO: { isOpenGive: 1, giveExpire: 24 } },
  toTry: {
    充值卡激活: '/wallet/rechargeCard/index',
    活动提醒: '/mine/remind/remind',
    我的发票: '/invoice/mine/index',
  },
})
