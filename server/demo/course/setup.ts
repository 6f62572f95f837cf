/*
 * Sets up the course demo: settings, and pages to try. 金牌顾问 opens article 353 of the hidden
 * `guwen` column, while 平台顾问 opens the same page without an id.
 */
import { codePicture } from '../../tables/codes'
import { setup } from '../../setup'

export default setup({
  config: {
    PASS_REVIEW: 0,
    close_virtual_buy: '0',
    service_prcode: codePicture('金牌顾问'),
  },
  toTry: {
    课程与活动: '/course/index/index',
    推荐课程: '/course/list/index?isRecommend=1',
    特色专题: '/topic/list/list',
    门店介绍: '/topic/about/about?id=15',
    金牌顾问: '/topic/service/index?id=353',
    平台顾问: '/topic/service/index',
    福利群: '/other/group/index',
    领取会员卡: '/topic/card/index',
    会员开通: '/topic/merchantMember/index',
    红包领取: '/topic/redEnvelope/index',
  },
})
