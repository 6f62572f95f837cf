import { codePicture } from '../../tables/codes'
import { setup } from '../../setup'

export default setup({
  config: {
    PASS_REVIEW: 0,
    close_virtual_buy: '0',
    service_prcode: codePicture('金牌顾问'),
  },
})
