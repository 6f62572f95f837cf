/*
 * Hands setup the customer and team entries of the business menu, and names 1004, to whom
 * customers.ts gives the first thirty customers as their sharer, for `app:customers:clue`.
 */
import { setup } from '../../setup'

export default setup({
  rights: { 'app:customers:clue': [1004] },
  businessMenu: {
    客户与团队: [
      ['客户管理', 'people-hugging', '/member/index/index'],
      ['访客雷达', 'satellite-antenna', '/member/userLogs/userLogs'],
      ['私域用户', 'chart-increasing', '/member/privateUser/privateUser'],
      ['分享锁客', 'locked', '/member/lockList/lockList'],
      ['1V1会员服务', 'handshake', '/member/serviceList/serviceList'],
      ['员工管理', 'busts-in-silhouette', '/team/index/index', 'sys:user:update'],
      ['邀请成员', 'envelope', '/team/add/index', 'sys:user:update'],
      ['部门管理', 'office-building', '/team/department/department', 'sys:dept:update'],
    ],
  },
})
