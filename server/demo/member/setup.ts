import { setup } from '../../setup'

export default setup({
  rights: { 'app:customers:clue': [1004] },
  businessMenu: {
    客户与团队: [
      ['客户管理', 'people-hugging', '/member/index/index'],
      ['员工管理', 'busts-in-silhouette', '/team/index/index', 'sys:user:update'],
    ],
  },
})
