/*
 * Gives `setup` the pages of sales campaigns to try, each path under its label.
 */
import { setup } from '../../setup'

export default setup({
  toTry: {
    限时秒杀: '/activity/seckill/seckill',
    新人专区: '/activity/newbornZone/newbornZone',
    社区团购: '/product/groupList/groupList',
    拼团: '/activity/group/index/index',
    全民砍价: '/activity/bargain/index/index',
    服务保障说明: '/activity/content/content?id=baozhang',
  },
})
