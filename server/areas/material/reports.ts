import { isOn, same } from '@/rules/loose'
import { daysOf, isWithin } from '@/rules/periods'
import { people } from '../../people'
import { listedDays } from '../../days'
import { area, type Call } from '../../platform'
import { countedOnce, recorded } from '../../tables/material/behaviour'
import {
  businessOf,
  figuresOf,
  isLocked,
  isNewcomer,
  measured,
  type Figures,
} from '../../steps/material/figures'
import { materials } from '../../tables/material/materials'
import {
  spreadBy,
  spreadOf,
  spreadOfOne,
  type Forward,
  type Spread,
  type Subject,
  type Visit,
} from '../../steps/material/spread'
import { knownSubject, MATERIAL } from '../../steps/material/subjects'
import { referrals } from '../../tables/account/accounts'
import { staff } from '../../tables/member/staff'

const kinds: Record<string, string> = {
  native_content: '软文',
  poster: '海报',
  video: '短视频',
  file: '标准文件',
  marketing_script: '营销话术',
  hair_circle: '发圈素材',
  brochure: '宣传彩页',
  album: '相册',
}

const subjectOf = ({ data }: Call): Subject => ({
  type: data.type || MATERIAL,
  bindId: data.bindId ?? data.code ?? '',
})

/** What the call asks about: the whole thing, or what came of one forward or of one group's. */
function asked(call: Call): { subject: Subject; spread: Spread; isPart: boolean } {
  const subject = subjectOf(call)
  const whole = spreadOf(call, subject)
  const { shareCode, superAdmin } = call.data
  if (!shareCode && !superAdmin) return { subject, spread: whole, isPart: false }
  const from = whole.forwards.filter(
    ({ code, uid }) =>
      (!shareCode || code === shareCode) && (!superAdmin || isOfRole(call, uid, superAdmin)),
  )
  return { subject, spread: spreadBy(whole, from), isPart: true }
}

const isStaff = ({ rows }: Call, uid?: number) => rows(staff).some(({ id }) => id === uid)

/** 1 partners, 2 staff. */
const isOfRole = (call: Call, uid: number | undefined, role: unknown): boolean =>
  same(role as number, 2)
    ? isStaff(call, uid)
    : same(call.rows(people).find(({ id }) => id === uid)?.isDistriUser, 2)

function personOf({ rows }: Call, uid?: number) {
  const { avatar, nickName, realName, mobile } = rows(people).find(({ id }) => id === uid) ?? {}
  return { uid, avatar, nickName, realName, mobile }
}
const nameOf = (call: Call, uid?: number) => {
  const { realName, nickName } = personOf(call, uid)
  return realName || nickName
}

const verbs: Record<number, string> = { 2: '收藏了', 3: '点赞了', 4: '浏览了', 5: '分享了' }

interface Listed {
  time: string
  kind: 1 | 2 | 3
  who: string
  row: object
}

/** Records of the last 30 days, the newest first, each in a sentence. */
function recordsOf(call: Call, subject: Subject, spread: Spread, isPart: boolean): Listed[] {
  const whole = spreadOf(call, subject)
  const title = knownSubject(call, subject)?.title ?? ''
  const sentence = (kind: number, content?: string) => content || `${verbs[kind] ?? ''}《${title}》`
  const own = (who: string) => spread.visits.filter((visit) => visit.who === who)

  const about = (who: string, uid?: number) => {
    const visits = own(who)
    const first = visits[0]
    const sharer = whole.forwards.find(({ code }) => code === first?.parent)?.uid
    const owner = Number(call.rows(referrals).find((row) => row.uid === uid)?.pid)
    return {
      ...personOf(call, uid),
      isMany: visits.length > 1,
      isRepeat: new Set(visits.map(({ time }) => time.slice(0, 10))).size > 1,
      isNews: !!first && isNewcomer(call, first),
      isLock: !!first && isLocked(call, first, whole.forwards),
      lockName: isStaff(call, owner) ? nameOf(call, owner) : undefined,
      spreadUserId: sharer,
      spreadName: nameOf(call, sharer),
    }
  }
  const listed = (
    { who, uid, time }: { who: string; uid?: number; time: string },
    kind: Listed['kind'],
    more: object,
  ): Listed => ({
    who,
    time,
    kind,
    row: { ...about(who, uid), type: subject.type, createDate: time, ...more },
  })

  const { bought, leads, signUps, hasCome } = businessOf(call, spread, subject)
  const business = (
    rows: { uid?: number; time: string }[],
    behaviorType: number,
    content: string,
  ) =>
    rows
      .filter(({ uid }) => !isPart || hasCome(uid))
      .map((row) => listed({ ...row, who: String(row.uid ?? '') }, 3, { behaviorType, content }))

  const all = [
    ...spread.visits.map((visit) =>
      listed(visit, 1, {
        behaviorType: 4,
        content: sentence(4),
        readTime: visit.readTime,
        payDuration: visit.payDuration,
        ipRegion: visit.record.ipRegion,
      }),
    ),
    ...spread.forwards.map((forward) => {
      const reached = new Map(
        whole.visits.filter(({ parent }) => parent === forward.code).map((row) => [row.who, row]),
      )
      return listed(forward, 2, {
        behaviorType: 5,
        content: sentence(5),
        code: forward.code,
        total: reached.size,
        avatarList: [...reached.values()].map(({ uid }) => personOf(call, uid).avatar ?? ''),
      })
    }),
    ...spread.deeds
      .filter(({ record }) => !same(record.behaviorType, 15))
      .map((deed) => {
        const { behaviorType, content, params, type } = deed.record
        const kind = Number(behaviorType)
        return listed(deed, 2, { behaviorType, params, type, content: sentence(kind, content) })
      }),
    ...business(bought, 9, `购买了《${title}》里的商品`),
    ...business(leads, 15, `在《${title}》填写了表单`),
    ...business(signUps, 10, `报名了《${title}》`),
  ]
  const since = call.daysAgo(30)
  return all.filter(({ time }) => time >= since).toSorted((a, b) => b.time.localeCompare(a.time))
}

const paged = <Row>(call: Call, rows: Row[]) => ({ list: call.page(rows), total: rows.length })

/** A day, or a month where the stretch is a long one. */
function chart(call: Call, lists: Record<string, string[]>) {
  const [first, last] = listedDays(call, '5')
  const isLong = Date.parse(last) - Date.parse(first) > 100 * 86_400_000
  const places = new Set<string>()
  for (let day = Date.parse(first); day <= Date.parse(last); day += 86_400_000)
    places.add(new Date(day).toISOString().slice(0, isLong ? 7 : 10))
  return Object.fromEntries(
    Object.entries(lists).map(([name, times]) => [
      name,
      [...places].map((time) => ({
        time,
        total: times.filter((moment) => moment.startsWith(time)).length,
      })),
    ]),
  )
}

/** Visits as rankings count them: a visitor looks once a day at a thing that somebody has sent him. */
function countedVisits(visits: Visit[], forwards: Forward[]): Visit[] {
  const senders = new Map(forwards.map(({ code, uid }) => [code, uid]))
  const once = countedOnce(
    visits,
    ({ record }) => record,
    ({ parent, bindId }) => [senders.get(parent), bindId],
  )
  return once.map((visit) => {
    const { writer } = visit.record
    return writer ? { ...visit, who: `token ${writer}` } : visit
  })
}

/** Who brought how much: people, or the departments that they work in. */
function ranked(call: Call, byTeam: boolean, orderField = call.text('orderField') || 'browse') {
  const { bindId, dateType, userType } = call.data
  const spreads = bindId
    ? [spreadOf(call, subjectOf(call))]
    : call.rows(materials).map(({ code }) => spreadOf(call, { type: MATERIAL, bindId: code }))
  const forwards = spreads.flatMap((spread) => spread.forwards)
  const visits = spreads.flatMap((spread) => spread.visits)
  const whole: Spread = { visits: countedVisits(visits, forwards), forwards, deeds: [] }
  const period = (['today', 'week', 'month'] as const)[Number(dateType) - 1]
  const days = period ? daysOf(period, call.now) : (['', ''] as const)
  const deptOf = (uid?: number) => call.rows(staff).find(({ id }) => id === uid)?.deptName

  const groups = new Map<string | number, Forward[]>()
  for (const forward of whole.forwards) {
    const key = byTeam ? deptOf(forward.uid) : forward.uid
    if (!key || (isOn(userType) && !isStaff(call, forward.uid))) continue
    groups.set(key, [...(groups.get(key) ?? []), forward])
  }
  const rows = [...groups].map(([key, own]) => {
    const figures = figuresOf(call, spreadBy(whole, own))
    const count = (name: keyof Figures) =>
      figures[name].filter((time) => isWithin(time, ...days)).length
    const uid = byTeam ? undefined : Number(key)
    const sendings = countedOnce(
      own,
      ({ record }) => record,
      ({ bindId }) => [bindId],
    )
    return {
      key,
      ...(byTeam
        ? { deptName: String(key) }
        : { ...personOf(call, uid), mobile: undefined, isStaff: isStaff(call, uid) }),
      share: sendings.filter(({ time }) => isWithin(time, ...days)).length,
      browse: count('browse'),
      reach: count('reach'),
      person: count('person'),
      lock: count('lock'),
    }
  })
  const field = orderField as 'browse'
  const sorted = rows
    .filter(({ share, browse }) => share || browse)
    .toSorted((a, b) => b[field] - a[field])
  const mine = byTeam ? deptOf(call.staff.id) : call.staff.id
  const place = sorted.findIndex(({ key }) => key === mine)
  return { list: call.page(sorted), data: sorted[place], rank: place + 1 }
}

interface TreeNode {
  name?: string
  image?: string
  children: TreeNode[]
}

/** Who brought whom: at the top those with whom it began, or those who came by one forward. */
function treeOf(call: Call, { visits, forwards }: Spread, shareCode: string): TreeNode[] {
  const seen = new Set<string>()
  const node = ({ who, uid }: Forward | Visit): TreeNode[] => {
    if (seen.has(who)) return []
    seen.add(who)
    const { avatar: image } = personOf(call, uid)
    const own = forwards.filter((forward) => forward.who === who)
    return [{ name: nameOf(call, uid), image, children: own.flatMap(below) }]
  }
  const below = ({ code }: { code: string }): TreeNode[] =>
    visits.filter(({ parent }) => parent === code).flatMap(node)
  if (shareCode) return below({ code: shareCode })
  return forwards.filter(({ parent }) => !parent).flatMap(node)
}

/** What staff read of what was shared. */
export default area(({ get }) => {
  const read = (path: string, answer: (call: Call) => unknown) =>
    get(path, (call) => {
      // They speak of customers: only who acts for the business learns anything.
      void call.staff
      return answer(call)
    })
  const statics = '/manage/v3/material/statics'

  read('/manage/v3/material/template', () =>
    Object.entries(kinds).map(([code, name]) => ({ name, code })),
  )

  read('/manage/v3/material/myShare', (call) => {
    const { data, text, staff: me } = call
    const type = Number(data.type) || MATERIAL
    const COMMON = 1000
    const tabs = [MATERIAL, 3, 2, 1, 9, 15]
    const days = listedDays(call)
    const kindsAsked = text('rootCodes').split(',').filter(Boolean)
    const codes = new Set<string>()
    const own = recorded(call).filter(
      (record) =>
        same(record.behaviorType, 5) &&
        same(record.uid, me.id) &&
        (type === COMMON ? !tabs.includes(Number(record.type)) : same(record.type, type)) &&
        isWithin(record.createDate, ...days) &&
        !codes.has(record.code) &&
        codes.add(record.code),
    )
    const rows = own.flatMap((record) => {
      const known = knownSubject(call, record)
      const title = known?.title ?? record.typeName ?? ''
      const isAsked =
        title.includes(text('search').trim()) &&
        (!kindsAsked.length || kindsAsked.includes(known?.rootCode ?? '')) &&
        (!data.categoryId || same(known?.categoryId, data.categoryId))
      if (!isAsked) return []
      const whole = spreadOf(call, record)
      const forward = whole.forwards.filter(({ code }) => code === record.code)
      const { browse, reach, person, lock } = measured(figuresOf(call, spreadBy(whole, forward)))
      return {
        ...(type === MATERIAL ? { code: record.bindId } : { id: record.bindId }),
        shareCode: record.code,
        rootCode: known?.rootCode,
        type: record.type,
        title,
        brief: known?.brief,
        pic: known?.pic,
        params: known?.params,
        createDate: record.createDate,
        browsePerson: reach,
        browseCount: browse,
        person,
        lock,
      }
    })
    return paged(call, same(data.sort, 2) ? rows : rows.toReversed())
  })

  read('/manage/v3/material/share', (call) => {
    const whole = spreadOf(call, subjectOf(call))
    const { shareCode, superAdmin } = call.data
    const found = whole.forwards.filter(
      ({ code, uid }) =>
        (!shareCode || code === shareCode) && (!superAdmin || isOfRole(call, uid, superAdmin)),
    )
    const rows = found.toReversed().map((forward) => {
      const person = personOf(call, forward.uid)
      return {
        ...person,
        ...(isStaff(call, forward.uid) && {
          adminRealName: person.realName,
          adminNickName: person.nickName,
          adminAvatar: person.avatar,
        }),
        createDate: forward.time,
        ...measured(figuresOf(call, spreadOfOne(whole, forward))),
      }
    })
    return paged(call, rows)
  })

  const figures = (call: Call) => {
    const { subject, spread, isPart } = asked(call)
    return figuresOf(call, spread, { subject, isPart })
  }

  read(`${statics}/access`, (call) => {
    const today = call.platform.today()
    const { share, sharePerson, browse, reach, person, lock } = figures(call)
    return Object.fromEntries(
      Object.entries({ share, sharePerson, browse, reach, person, lock }).map(([name, times]) => [
        name,
        { total: times.length, today: times.filter((time) => time.startsWith(today)).length },
      ]),
    )
  })

  read(`${statics}/behavior`, (call) => {
    const { thumbs, userShare, card, product, service } = figures(call)
    return {
      thumbs: thumbs.length,
      share: userShare.length,
      card: card.length,
      product: product.length,
      service: service.length,
    }
  })

  read(`${statics}/business`, (call) => {
    const { buyProduct, submitForm, submitEnlist } = figures(call)
    return {
      buyProduct: buyProduct.length,
      submitForm: submitForm.length,
      submitEnlist: submitEnlist.length,
    }
  })

  read(`${statics}/video`, (call) => {
    const { visits } = asked(call).spread
    const played = visits.filter(({ payDuration }) => payDuration > 0)
    const share = (count: number) => Math.round((count / (visits.length || 1)) * 100)
    const seconds = played.reduce((sum, { payDuration }) => sum + payDuration, 0)
    return {
      browseCount: visits.length,
      completionRate: share(
        played.filter(({ payDuration, duration }) => payDuration >= duration).length,
      ),
      average: Math.round(seconds / (played.length || 1)),
      average3: share(played.filter(({ payDuration }) => payDuration >= 3).length),
    }
  })

  read(`${statics}/access/chart`, (call) => {
    const { browse, reach, person, lock } = figures(call)
    return chart(call, { browseChart: browse, reachChart: reach, lxChart: person, lockChart: lock })
  })
  read(`${statics}/behavior/chart`, (call) => {
    const { thumbs, userShare, card, product, service } = figures(call)
    return chart(call, {
      thumbsChart: thumbs,
      shareChart: userShare,
      cardChart: card,
      prodChart: product,
      serviceChart: service,
    })
  })
  read(`${statics}/business/chart`, (call) => {
    const { buyProduct, submitForm, submitEnlist } = figures(call)
    return chart(call, { buyProduct, submitForm, submitEnlist })
  })

  read(`${statics}/share/data`, (call) => ({
    rank: ranked(call, false).rank,
    deptRank: ranked(call, true).rank,
  }))
  read(`${statics}/impact/rank`, (call) => ranked(call, false))
  read(`${statics}/impact/dept/rank`, (call) => ranked(call, true))

  read(`${statics}/detail`, (call) => {
    const { subject, spread, isPart } = asked(call)
    const tags = ['isRepeat', 'isMany', 'isNews', 'isLock'].filter((tag) => isOn(call.data[tag]))
    const found = recordsOf(call, subject, spread, isPart).filter(
      ({ kind, row }) =>
        (!call.data.dataType || same(kind, call.data.dataType)) &&
        tags.every((tag) => (row as Record<string, unknown>)[tag]),
    )
    return paged(
      call,
      found.map(({ row }) => row),
    )
  })

  /** What those did who came by one forward. */
  read(`${statics}/next/detail`, (call) => {
    const forward = recorded(call).find(
      ({ code, behaviorType }) => same(behaviorType, 5) && code === call.data.shareCode,
    )
    if (!forward) return { list: [], total: 0 }
    const whole = spreadOf(call, forward)
    const visits = whole.visits.filter(({ parent }) => parent === forward.code)
    const codes = visits.map(({ code }) => code)
    const next: Spread = {
      visits,
      forwards: whole.forwards.filter(({ code }) => codes.includes(code)),
      deeds: whole.deeds.filter(({ code }) => codes.includes(code)),
    }
    const { type, bindId } = forward
    const found = recordsOf(call, { type, bindId }, next, true)
    return paged(
      call,
      found.map(({ row }) => row),
    )
  })

  read(`${statics}/choroid`, (call) => {
    const subject = subjectOf(call)
    // The tree's own page names no kind: the code tells a material, an id whatever else was shared.
    const isMaterial =
      call.data.type || call.rows(materials).some(({ code }) => code === subject.bindId)
    const type = isMaterial
      ? subject.type
      : (recorded(call).findLast(({ bindId }) => same(bindId, subject.bindId))?.type ?? MATERIAL)
    return treeOf(call, spreadOf(call, { ...subject, type }), call.text('shareCode'))
  })
})
