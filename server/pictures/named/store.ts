/*
 * Names two tiles and four pictures of shop 12. `logo` and `store` draw at once, so they are
 * wrapped to wait until asked, while `tile` already returns a function.
 */
import { drawings } from '../drawings'
import { tile } from '../marks'
import { logo, store } from '../places'

export default drawings([
  ['auth_alipay', tile('convenience-store', 'sky')],
  ['auth_wechat', tile('convenience-store', 'mint')],

  // What a new merchant prepares
  ['guide_logo', () => logo('12')],
  ['guide_door', () => store('12')],
  ['guide_room1', () => store('12_2')],
  ['guide_room2', () => store('12_3')],
])
