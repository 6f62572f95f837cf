/** Links to what only shares open; the sharer is 陈立. */
const by = 'userId=1004&parentCode=D00'
/**
 * The JSON has quotes, braces and commas, so it is encoded to pass as a single query value:
 * `{"code"` becomes `%7B%22code%22`.
 */
const detail = (code: string, rootCode: string) =>
  encodeURIComponent(JSON.stringify({ code, rootCode }))

/**
 * A code is 'sc' and the id of the piece, so sc2841 is brochure 2841. `D00` is the root code that
 * the past behaviour gives to this sharer's first object, sc301.
 */
export const links: Record<string, string> = {
  分享的文章: `/martial/content/index?ccode=sc301&rootCode=native_content&${by}`,
  分享的文件: `/martial/file/index?ccode=sc2851&rootCode=file&${by}`,
  分享的发圈: `/share/content/index?detail=${detail('sc2861', 'hair_circle')}`,
  分享的笔记: `/share/grass/index?detail=${detail('sc2881', 'grass')}`,
  宣传彩页: `/martial/leaflet/index?ccode=sc2841&rootCode=brochure&${by}`,
  分享的视频: `/martial/video/index?ccode=sc2823&rootCode=video&${by}`,
  单个视频: '/martial/videoPlay/index?ccode=sc2821&rootCode=video',
  分享的名片: '/share/card/index?cardId=3101',
  素材流量报表: '/material/dataReport/index?code=sc301',
  最新活动: '/leaflet/list/index',
  邀请函: '/share/invite/index?code=sc2842&userId=1004&sys_userId=7601',
  诊所平台: '/share/home/index?appId=mvtenant0000001&userId=1004',
  问卷调查: '/wenjuan/wenjuanList/index',
  报名页: `/share/pages/index?detail=${detail('sc2861', 'hair_circle')}`,
}
