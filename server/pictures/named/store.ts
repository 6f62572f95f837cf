import { drawings } from '../drawings'
import { tile } from '../marks'

export default drawings([
  ['auth_alipay', tile('convenience-store', 'sky')],
  ['auth_wechat', tile('convenience-store', 'mint')],
])
