/*
 * Sets up the material demo: settings, a right for two members of staff, the links to try and the
 * entries of the business menu. The links live in a module of their own, and the landing page is
 * named beside the pieces it is chosen from, so this module only joins them.
 */
import { setup } from '../../setup'
import { links } from './links'
import { HOME_PAGE } from './materials'

/**
 * Menu entries are tuples of label, icon and path, grouped under a heading. Many open the same
 * page and differ only in `rootCode`, which has to be spelt as on the shelves, for instance
 * 'hair_circle'. The card right goes to 1002 and 1004.
 */
export default setup({
  // Posts end with a link that opens the mini-program.
  config: { IS_GENERATE_CODE: 1, sharePage_code: HOME_PAGE },
  rights: { 'app:tool:card': [1002, 1004] },
  toTry: links,
  businessMenu: {
    素材分享: [
      ['全部素材', 'card-file-box', '/material/materialType/index'],
      ['海报', 'framed-picture', '/material/materialType/index?rootCode=poster'],
      ['短视频', 'clapper-board', '/material/materialType/index?rootCode=video'],
      ['标准文件', 'page-facing-up', '/material/materialType/index?rootCode=file'],
      ['发圈素材库', 'camera-with-flash', '/material/materialType/index?rootCode=hair_circle'],
      ['营销话术库', 'speech-balloon', '/material/materialType/index?rootCode=marketing_script'],
      ['宣传彩页库', 'open-book', '/material/materialType/index?rootCode=brochure'],
      ['软文', 'memo', '/material/press/index'],
      ['发圈素材', 'camera', '/material/circle/index'],
      ['营销话术', 'speech-balloon', '/material/talk/index'],
      ['宣传彩页', 'open-book', '/material/pages/index'],
      ['制作宣传彩页', 'artist-palette', '/material/pagesCreate/index'],
      ['产品分享', 'label', '/material/product/product'],
      ['课程分享', 'graduation-cap', '/material/course/index'],
      ['活动分享', 'ticket', '/material/activity/activity'],
      ['最新素材', 'newspaper', '/material/list/list?title=最新素材'],
    ],
    示例页面: [
      ['文件示例', 'file-folder', '/material/document/index'],
      ['直播示例', 'movie-camera', '/material/live/index'],
      ['内容示例', 'bookmark', '/material/share/index'],
    ],
    营销获客: [
      ['素材库', 'framed-picture', '/material/materialType/index?rootCode=native_content'],
      ['我的名片', 'identification-card', '/card/index/index'],
      ['转发记录', 'megaphone', '/material/myShare/myShare'],
      ['推广榜单', 'trophy', '/material/rankList/rankList'],
    ],
  },
})
