import { setup } from '../../setup'

export default setup({
  config: { outpatient_style: '2', prescription_disease: 1 },
  toTry: {
    门诊挂号: '/outpatient/department/department',
    按日期挂号: '/outpatient/index/index',
    我的挂号: '/outpatient/orderList/orderList',
  },
})
