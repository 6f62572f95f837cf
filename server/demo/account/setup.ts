/*
 * Gives `setup` the account pages to try, each under its label.
 */
import { setup } from '../../setup'

export default setup({
  toTry: {
    赋能中心: '/pages/empowerment/index',
    企业认证: '/mine/company/company',
    特殊资质: '/mine/companyType/companyType',
    通知管理: '/mine/pushManage/pushManage',
  },
})
