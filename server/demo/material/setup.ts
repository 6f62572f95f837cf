import { setup } from '../../setup'

export default setup({
  businessMenu: {
    营销获客: [
      ['素材库', 'framed-picture', '/material/materialType/index?rootCode=native_content'],
      ['我的名片', 'identification-card', '/card/index/index'],
      ['转发记录', 'megaphone', '/material/shareRecord/shareRecord'],
      ['推广榜单', 'trophy', '/material/rankList/rankList'],
    ],
  },
})
