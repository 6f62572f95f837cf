/*
 * Adds product management to the business menu's group 门店经营.
 */
import { setup } from '../../setup'

export default setup({
  businessMenu: {
    门店经营: [['产品管理', 'shopping-bags', '/businessProduct/sort/sort', 'merchant:page']],
  },
})
