import { setup } from '../../setup'

export default setup({
  toTry: {
    特殊资质: '/mine/companyType/companyType',
    通知管理: '/mine/pushManage/pushManage',
  },
})
