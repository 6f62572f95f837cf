/*
 * Gives a team its picture, or a default where it has none, and lets the user join: the passed
 * team is changed in place once the server agrees, before `joined` receives it.
 */
import { showToast } from '@/kit/dialogs'
import type { Team } from '@/records/post'
import { public as settings } from '@/utils/request'
import { useAction } from '../action'
import { useRequest } from '../request'

export const teamPicture = ({ url }: Partial<Team>): string =>
  url || `${settings.picUrls}office_images/team_default.png`

/** Makes the user a member, and tells the page when it is done. */
export function useTeamJoin(joined?: (team: Team) => void) {
  const { postRequest } = useRequest()
  return useAction(async (team: Team) => {
    const reply = await postRequest('/api/v3/cloud/user/team/follow', { userGroupId: team.id })
    if (!reply.ok) return
    team.isJoin = 1
    // '7' becomes 8, and a missing count 1.
    team.memberNum = Number(team.memberNum ?? 0) + 1
    showToast('加入团队成功')
    joined?.(team)
  })
}
