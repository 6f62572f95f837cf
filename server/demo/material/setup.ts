import { setup } from '../../setup'
import { links } from './links'
import { HOME_PAGE } from './materials'

export default setup({
  // Posts end with a link that opens the mini-program.
  config: { IS_GENERATE_CODE: 1, sharePage_code: HOME_PAGE },
  rights: { 'app:tool:card': [1002, 1004] },
  toTry: links,
  businessMenu: {
    营销获客: [
      ['素材库', 'framed-picture', '/material/materialType/index?rootCode=native_content'],
      ['我的名片', 'identification-card', '/card/index/index'],
      ['转发记录', 'megaphone', '/material/myShare/myShare'],
      ['推广榜单', 'trophy', '/material/rankList/rankList'],
    ],
  },
})
