/*
 * Hands `setup` the community pages to try, by label; two of the paths carry a fixed id, 860000
 * and 8501.
 */
import { setup } from '../../setup'

export default setup({
  toTry: {
    话题广场: '/topics/index/index',
    创建话题: '/office/diary/diary',
    投票列表: '/office/voteList/voteList',
    创建小区: '/office/createTeam/index',
    我的小区: '/office/myTeam/index',
    我的关注: '/office/follow/index',
    我收藏的动态: '/topics/collection/collection',
    一条评论: '/office/comments/comments?commentId=860000',
    素材详情: '/material/detail/detail?contentId=8501',
  },
})
