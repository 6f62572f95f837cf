import { same, type Code } from '@/rules/loose'
import { readFields, text } from '../../fields'
import { personOf } from '../../people'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { follows, metresTo, placeSent, shownTeam, standpoint } from '../../steps/community/shown'
import { teamMembers, teams, type KeptTeam } from '../../tables/community/teams'

const found = ({ rows }: Call, wanted: Code): KeptTeam =>
  rows(teams).find(({ id }) => same(id, wanted)) ?? refuse('团队不存在')

/** What a captain tells of his team; every change is looked at by the platform. */
const sent = (call: Call) => ({
  ...readFields(call, {
    title: text('请输入团队名称'),
    description: text('请输入团队简介', 2000),
    url: text('请上传团队头像'),
  }),
  ...placeSent(call),
  auditStatus: 0,
  auditContent: undefined,
})

export default area(({ get, post, put, once, platform }) => {
  get('/api/v3/cloud/user/team/list', (call) => {
    const joined = call.own(teamMembers).map(({ teamId }) => teamId)
    const wanted =
      call.number('teamType') === 2
        ? call.own(teams)
        : call.rows(teams).filter(({ id, uid }) => joined.includes(id) && uid !== call.user.id)
    return { list: call.page(wanted).map((team) => shownTeam(call, team)), total: wanted.length }
  })

  /** Those that have passed, by their name or the nearest to a place. */
  get('/api/v3/cloud/user/team/page', (call) => {
    const from = standpoint(call)
    const words = call.text('title').trim()
    const known = call
      .rows(teams)
      .filter(({ auditStatus, title }) => auditStatus === 1 && title.includes(words))
    const wanted = from
      ? known
          .filter((team) => team.poiName && metresTo(from, team) <= 20_000)
          .toSorted((a, b) => metresTo(from, a) - metresTo(from, b))
      : known
    return { list: call.page(wanted).map((team) => shownTeam(call, team)), total: wanted.length }
  })

  get('/api/v3/cloud/user/team/users', (call) => {
    const { id } = found(call, call.data.userGroupId)
    const members = call.rows(teamMembers).filter(({ teamId }) => teamId === id)
    const list = call.page(members).map(({ id, uid }) => {
      const { nickName, avatar } = personOf(call, uid)
      return { id, uid, nickName, avatar, isFollow: follows(call, uid) ? 1 : 0 }
    })
    return { list, total: members.length }
  })

  post('/api/v3/cloud/user/team/follow', (call) => {
    const { id, auditStatus } = found(call, call.data.userGroupId)
    if (auditStatus !== 1) refuse('团队正在审核中')
    if (call.own(teamMembers).some(({ teamId }) => teamId === id)) return
    call.rows(teamMembers).push({ id: call.newId(), uid: call.user.id, teamId: id })
  })

  post('/api/v3/cloud/user/team/remove', (call) => {
    const team = found(call, call.data.userGroupId)
    if (team.uid !== call.user.id) refuse('只有队长可以移出成员')
    const members = call.rows(teamMembers)
    const place = members.findIndex(
      ({ id, teamId }) => same(id, call.data.id) && teamId === team.id,
    )
    if (place >= 0) members.splice(place, 1)
  })

  get('/api/v3/cloud/user/team/:id', (call) => shownTeam(call, found(call, call.data.id)))

  once('/api/v3/cloud/user/team', (call) => {
    const team = { id: call.newId(), uid: call.user.id, ...sent(call) }
    call.rows(teams).push(team)
    call.rows(teamMembers).push({ id: call.newId(), uid: team.uid, teamId: team.id })
  })

  put('/api/v3/cloud/user/team', (call) => {
    const team = found(call, call.data.id)
    if (team.uid !== call.user.id) refuse('只有队长可以修改团队')
    const place = { poiName: undefined, poiRegionalism: undefined }
    Object.assign(team, place, sent(call))
  })

  platform.roles.push({
    title: '平台审核小区团队',
    rows: ({ rows }) =>
      rows(teams)
        .filter(({ auditStatus }) => auditStatus === 0)
        .map((team) => ({
          text: `${team.title}：${team.description}`,
          steps: {
            通过: () => Object.assign(team, { auditStatus: 1, auditContent: undefined }),
            不通过: () =>
              Object.assign(team, { auditStatus: 2, auditContent: '请补充团队简介和清晰的头像' }),
          },
        })),
  })
})
