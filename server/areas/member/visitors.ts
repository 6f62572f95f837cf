/*
 * Registers the endpoints through which staff follow what members do, hide some of it, and read
 * figures on how members arrive. The log takes the members visible to the call, filters them by
 * search and holder, and folds their deeds into counted groups. Rows in the shared `ignored`
 * table, each marked with the staff member who made it, decide what the log leaves out; other
 * endpoints here list, add and remove them. The dashboard instead joins members to their arrival
 * rows, where the offline source splits everyone into two camps.
 */
import { same } from '@/rules/loose'
import { chartDays, isWithin } from '@/rules/periods'
import { listedDays } from '../../days'
import { sentValues } from '../../lines'
import { people } from '../../people'
import { area, type Call } from '../../platform'
import { behaviourRecord, deedsOf } from '../../steps/member/visitors'
import { arrivals } from '../../tables/account/accounts'
import type { KeptBehaviour } from '../../tables/material/keptBehaviour'
import { adviserOf, memberNotes, memberRow, membersOf, ownerOf } from '../../tables/member/members'
import { acting } from '../../tables/member/staff'
import { ignored } from '../../tables/member/visitors'

const kinds: Record<number, string> = {
  1: '关注',
  2: '收藏',
  3: '点赞',
  4: '浏览',
  5: '分享',
  6: '评论',
  7: '加购',
  9: '支付',
}

/** The fields of the dashboard, by the codes of the sources. */
const sourceFields = [
  'wechatGroupUsers',
  'matchEnlistUsers',
  'cardShareUsers',
  'productShareUsers',
  'merchantShareUsers',
  'cmsContentShareUsers',
  'programShareUsers',
  'materialShareUsers',
  'programUsers',
  'officialAccountUsers',
  'companyWechatCodeUsers',
  'wechatCodeUsers',
  'manualRecordingUsers',
  'fiveUsers',
  'partnerUsers',
]
/**
 * The place of `manualRecordingUsers` in `sourceFields`, counted from 1. Inserting or reordering
 * fields above it shifts the codes, so this number and the list have to change together.
 */
const OFFLINE = 13

/** What customers do, and how they become more. */
export default area(({ get, post }) => {
  get('/manage/v3/application/behavior/selectAuthUserLog', (call) => {
    const { id: own } = acting(call)
    const { searchType, behaviorType } = call.data
    const [first, last] = listedDays(call)
    const hidden = call.rows(ignored).filter(({ by }) => by === own)
    const holders = sentValues(call.data.userList)
    // A member counts as held when either the owner or the adviser is among the ids sent. A
    // missing owner or adviser is skipped, so it can't match by accident.
    const isHeld = (uid: number) =>
      [ownerOf(call, uid)?.id, adviserOf(call, uid)].some(
        (holder) => holder && holders.some((one) => same(one, holder)),
      )
    const search = call.text('nickName').trim()
    const noted = (id: number) =>
      call.rows(memberNotes).find(({ uid }) => uid === id)?.manageMarkName
    // The remark, nickname and mobile are joined into one text, so a search hits whichever
    // contains it, and an empty search keeps everybody. The holder filter applies only when at
    // least one holder was sent.
    const members = membersOf(call).filter(
      ({ id, nickName, mobile }) =>
        id !== own &&
        !hidden.some(({ uid }) => uid === id) &&
        [noted(id), nickName, mobile].join(' ').includes(search) &&
        (!holders.length || isHeld(id)),
    )
    // A Map keeps insertion order, so groups come out in the order in which their first deed
    // turned up.
    const groups = new Map<string, KeptBehaviour[]>()
    for (const deed of deedsOf(call, members)) {
      if (!isWithin(deed.createDate, first, last)) continue
      if (behaviorType && !same(deed.behaviorType, behaviorType)) continue
      if (hidden.some((one) => one.behaviorType === deed.behaviorType)) continue
      const { uid, type, bindId } = deed
      // With searchType 1 there is one group per member. Otherwise deeds must also share kind,
      // type and `bindId`: three views of the same item by one member become one row with count 3,
      // while a view of another item starts its own row.
      const key = same(searchType, 1) ? `${uid}` : [uid, deed.behaviorType, type, bindId].join()
      groups.set(key, [...(groups.get(key) ?? []), deed])
    }
    // Paging comes after grouping, so a page holds whole groups and `total` counts groups, not
    // deeds. The first deed of a group stands for the rest.
    const list = call
      .page([...groups.values()])
      .map((deeds) => ({ ...behaviourRecord(call, deeds[0]!), count: deeds.length }))
    return { list, total: groups.size }
  })

  const hiddenBy = (call: Call) => {
    const { id } = acting(call)
    return call.rows(ignored).filter(({ by }) => by === id)
  }
  // Rows that hide a member carry no `behaviorType` and drop out here; only hidden kinds are
  // listed.
  get('/manage/v3/application/behavior/ignoreTypeList', (call) =>
    hiddenBy(call).flatMap(({ behaviorType }) =>
      behaviorType ? [{ behaviorType, behaviorTypeName: kinds[behaviorType] }] : [],
    ),
  )
  get('/manage/v3/application/behavior/ignoreUserPage', (call) => {
    // Rows that hide a kind give undefined here, which matches no person's id.
    const ids = hiddenBy(call).map(({ uid }) => uid)
    const found = call
      .rows(people)
      .filter(({ id }) => ids.includes(id))
      .map((person) => memberRow(call, person))
      .filter((row) =>
        [row.manageMarkName, row.nickName, row.mobile]
          .join(' ')
          .includes(call.text('search').trim()),
      )
      .map(({ id, avatar, nickName, manageMarkName, mobile }) => ({
        uid: id,
        avatar,
        nickName,
        manageMarkName,
        mobile,
      }))
    return { list: call.page(found), total: found.length }
  })
  post('/manage/v3/application/behavior/ignore', (call) => {
    const { id: by } = acting(call)
    // A row hides either a member or a kind, never both, so the field not chosen stays undefined.
    // The comparison below relies on that: it checks both fields, and undefined equals undefined.
    const one = same(call.data.ignoreType, 1)
      ? { uid: call.number('uid') }
      : { behaviorType: call.number('behaviorType') }
    const isKnown = hiddenBy(call).some(
      (row) => row.uid === one.uid && row.behaviorType === one.behaviorType,
    )
    // A repeated request adds no second row, and a uid or kind that is zero or not a number is
    // dropped without an error.
    if (!isKnown && (one.uid || one.behaviorType)) call.rows(ignored).push({ by, ...one })
  })
  post('/manage/v3/application/behavior/recoverBatch', (call) => {
    const isUser = same(call.data.ignoreType, 1)
    const asked = sentValues(call.data[isUser ? 'uidList' : 'behaviorTypeList'])
    const back = hiddenBy(call).filter((row) =>
      asked.some((one) => same(one, isUser ? row.uid : row.behaviorType)),
    )
    // The table is emptied and refilled in place, since `rows` hands out the array that others
    // read and push to. `back` holds only this staff member's rows, so what colleagues have hidden
    // stays.
    const left = call.rows(ignored).filter((row) => !back.includes(row))
    call.rows(ignored).splice(0, Infinity, ...left)
  })

  // The dashboard

  const arrived = (call: Call) => {
    const ids = new Set(membersOf(call).map(({ id }) => id))
    return call.rows(arrivals).filter(({ uid }) => ids.has(uid))
  }
  /** Those whom staff have written down themselves. */
  const offlineOf = (call: Call) =>
    new Set(
      arrived(call)
        .filter(({ resourceType }) => same(resourceType, OFFLINE))
        .map(({ uid }) => uid),
    )
  get('/api/v3/application/behavior/getDataBoardCount', (call) => {
    const all = membersOf(call)
    // Compares the date part, the first ten characters. Without a `registerTime` the member is
    // never new.
    const isNew = ({ registerTime }: { registerTime?: string }) =>
      registerTime?.slice(0, 10) === call.platform.today()
    const offline = offlineOf(call)
    // `offline` holds only ids of visible members, so `online` is its complement and the two add
    // up to `users`.
    const online = all.filter(({ id }) => !offline.has(id))
    const members = online.filter(({ mobile }) => mobile)
    // Counts arrival rows, whereas `offline` is a Set and counts each member once.
    const by = (port: number) => arrived(call).filter(({ portType }) => portType === port).length
    // The conversion rate is a whole percentage of online members with a mobile: 3 of 8 gives 38.
    // The divisor is at least 1, so having nobody online gives 0 instead of NaN.
    return {
      users: all.length,
      addTodayUsers: all.filter(isNew).length,
      programUsers: by(1),
      wechatUsers: by(2),
      wechatGroupUsers: by(3),
      enterpriseWeChatUsers: by(4),
      officialAccountUsers: by(7),
      offlineUsers: offline.size,
      addTodayOfflineUsers: all.filter((one) => isNew(one) && offline.has(one.id)).length,
      members: members.length,
      addTodayMembers: members.filter(isNew).length,
      lineUsers: online.length,
      membersConversionRate: Math.round((members.length / Math.max(1, online.length)) * 100),
    }
  })
  get('/api/v3/application/behavior/selectAuthUserSource', (call) =>
    Object.fromEntries(
      sourceFields.map((field, index) => [
        field,
        arrived(call).filter(({ resourceType }) => same(resourceType, index + 1)).length,
      ]),
    ),
  )
  get('/api/v3/application/behavior/selectAuthUserAddLine', (call) => {
    const all = membersOf(call)
    // Each day scans the whole member list for each line, so the range is cut to its first 366
    // days.
    const days = chartDays(call.text('startDate'), call.text('endDate')).slice(0, 366)
    const offline = offlineOf(call)
    const online = all.filter(({ id }) => !offline.has(id))
    const line = (of: typeof all) =>
      days.map((date) => ({
        date,
        value: of.filter(({ registerTime }) => registerTime?.startsWith(date)).length,
      }))
    return {
      users: line(online),
      members: line(online.filter(({ mobile }) => mobile)),
      offlineUsers: line(all.filter(({ id }) => offline.has(id))),
    }
  })
})
