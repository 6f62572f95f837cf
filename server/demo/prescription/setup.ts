/*
 * Offers prescription pages to try; the audit link relies on order 5032.
 */
import { setup } from '../../setup'

export default setup({
  toTry: {
    按方抓药: '/fillPrescription/index/index',
    处方审核: '/prescription/audit/audit?orderId=5032&drugNo=CF5032',
    处方信息: '/prescription/prescriptionInformation/index',
  },
})
