/*
 * Answers the reports on what was shared: who forwarded it and which visits, deeds and figures
 * came of that. Most routes take one path: the call gives a subject, spreadOf gathers all that
 * came of it, asked narrows this when certain forwards are meant, and figuresOf turns the spread
 * into lists of times. Those lists are then counted as totals, as today's share or per day of a
 * chart. Rankings, the share tree and the history come from steps that work from the same kind of
 * subject. All routes are registered through read, which touches call.staff before it answers.
 */
import type { Loose } from '@/records/loose'
import { isOn, same } from '@/rules/loose'
import { chartDays, isWithin } from '@/rules/periods'
import { listedDays } from '../../days'
import { area, type Call } from '../../platform'
import { figuresOf, measured } from '../../steps/material/figures'
import { historyOf } from '../../steps/material/history'
import { isOfRole, isStaff, personOf } from '../../steps/material/persons'
import { rankingOf } from '../../steps/material/ranking'
import { shareTree } from '../../steps/material/shareTree'
import {
  spreadBy,
  spreadOf,
  spreadOfOne,
  type Spread,
  type Subject,
} from '../../steps/material/spread'
import { knownSubject, MATERIAL, type Known } from '../../steps/material/subjects'
import { recorded } from '../../tables/material/behaviour'
import type { KeptBehaviour } from '../../tables/material/keptBehaviour'
import { materials } from '../../tables/material/materials'

/**
 * The template route sends these in the order written here, the key as the code and the text as
 * the name.
 */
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

/**
 * A missing type counts as MATERIAL. The code of the call stands in for bindId only where bindId
 * is null or undefined.
 */
const subjectOf = ({ data }: Call): Subject => ({
  type: data.type || MATERIAL,
  bindId: data.bindId ?? data.code ?? '',
})

/** Those of the forwards that the call asks about: of one sending, or of partners or staff alone. */
function askedForwards(call: Call, { forwards }: Spread) {
  // A filter that the call leaves out lets everything pass; with both given, a forward must
  // satisfy both.
  const { shareCode, superAdmin } = call.data
  return forwards.filter(
    ({ code, uid }) =>
      (!shareCode || code === shareCode) && (!superAdmin || isOfRole(call, uid, superAdmin)),
  )
}

/** What the call asks about: the whole thing, or what came of some forwards. */
function asked(call: Call): { subject: Subject; spread: Spread; isPart: boolean } {
  const subject = subjectOf(call)
  const whole = spreadOf(call, subject)
  // Naming either filter makes the answer a part, even if all forwards happen to pass. The flag
  // travels on to figuresOf and historyOf, because a narrowed spread cannot be told from a whole
  // one by its shape.
  const isPart = !!(call.data.shareCode || call.data.superAdmin)
  return { subject, spread: isPart ? spreadBy(whole, askedForwards(call, whole)) : whole, isPart }
}

/**
 * The total counts all rows handed in, not just those of the page.
 */
const paged = <Row>(call: Call, rows: Row[]) => ({ list: call.page(rows), total: rows.length })

/** A day, or a month where the stretch is a long one. */
function chart(call: Call, lists: Record<string, string[]>) {
  const [first, last] = listedDays(call, '5')
  // Each place is matched as the beginning of a moment, so one test serves both days and months:
  // 2024-05-17 09:30 counts under 2024-05-17 as well as under 2024-05. A place without moments
  // stays in the chart with a total of 0.
  const places = chartDays(first, last, 101)
  return Object.fromEntries(
    Object.entries(lists).map(([name, times]) => [
      name,
      places.map((time) => ({
        time,
        total: times.filter((moment) => moment.startsWith(time)).length,
      })),
    ]),
  )
}

const COMMON = 1000
/** What has a tab of its own; the rest stands under the common one. */
const TABS = [MATERIAL, 3, 2, 1, 9, 15]

/** What the asking colleague has forwarded himself in these days, each forward once. */
function ownForwards(call: Call) {
  const type = Number(call.data.type) || MATERIAL
  // For type 1000 a forward of kind 4 is listed and one of kind 9 is not, since 9 is among the
  // TABS; for type 9 just kind 9 is. A new tab must therefore be added to TABS, or its forwards
  // also show under the common one.
  const isOfTab = (kind: Loose) =>
    type === COMMON ? !TABS.includes(Number(kind)) : same(kind, type)
  const days = listedDays(call)
  const forwards = recorded(call).filter(
    ({ behaviorType, uid, type, createDate }) =>
      same(behaviorType, 5) &&
      same(uid, call.staff.id) &&
      isOfTab(type) &&
      isWithin(createDate, ...days),
  )
  // Set.add returns the set, which is truthy, so the first forward of a code passes and later ones
  // fall out: codes A, B, A leave A, B in recorded order.
  const codes = new Set<string>()
  return forwards.filter(({ code }) => !codes.has(code) && codes.add(code))
}

/**
 * The title of the subject as it is known now goes before the typeName kept with the forward.
 */
const titleOf = (forward: KeptBehaviour, known?: Known) => known?.title ?? forward.typeName ?? ''

function isListed({ data, text }: Call, forward: KeptBehaviour, known?: Known): boolean {
  // Blank parts are dropped, so an empty rootCodes asks for all kinds. Once kinds are named, a
  // forward whose subject is unknown drops out, as it has no rootCode to match.
  const kindsAsked = text('rootCodes').split(',').filter(Boolean)
  return (
    titleOf(forward, known).includes(text('search').trim()) &&
    (!kindsAsked.length || kindsAsked.includes(known?.rootCode ?? '')) &&
    (!data.categoryId || same(known?.categoryId, data.categoryId))
  )
}

/** A forward with what came of it. */
function forwardRow(call: Call, forward: KeptBehaviour, known?: Known) {
  const { bindId, code, type, createDate } = forward
  // The forward itself serves as the subject here. The whole spread is needed first, because
  // spreadBy then picks from it what belongs to the forwards with this code.
  const whole = spreadOf(call, forward)
  const itself = whole.forwards.filter((each) => each.code === code)
  const { browse, reach, person, lock } = measured(figuresOf(call, spreadBy(whole, itself)))
  // The id goes out as code for materials and as id for other kinds, decided by the type of the
  // call and not of the forward.
  return {
    ...(Number(call.data.type || MATERIAL) === MATERIAL ? { code: bindId } : { id: bindId }),
    shareCode: code,
    rootCode: known?.rootCode,
    type,
    title: titleOf(forward, known),
    brief: known?.brief,
    pic: known?.pic,
    params: known?.params,
    createDate,
    browsePerson: reach,
    browseCount: browse,
    person,
    lock,
  }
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
    // Giving back an empty or a one-row array filters and maps at once, so the subject is looked
    // up once and the figures are worked out just for forwards that are listed.
    const rows = ownForwards(call).flatMap((forward) => {
      const known = knownSubject(call, forward)
      return isListed(call, forward, known) ? [forwardRow(call, forward, known)] : []
    })
    // Sort 2 keeps the recorded order; any other value turns it round, so the last recorded comes
    // first.
    return paged(call, same(call.data.sort, 2) ? rows : rows.toReversed())
  })

  read('/manage/v3/material/share', (call) => {
    const whole = spreadOf(call, subjectOf(call))
    const rows = askedForwards(call, whole)
      .toReversed()
      .map((forward) => {
        const person = personOf(call, forward.uid)
        // Staff carry their name and picture a second time under the admin fields. The figures are
        // spread last and would win over a field of the same name.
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
    // The figures are lists of times, so a total is a length and today's number is the count of
    // times that begin with today's date.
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
    // What goes out as share here is userShare, not the share figure of the access route.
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
    // Both rates are shares of all visits, while the average covers played ones alone. With a
    // duration of 10 and visits of 0, 0, 0, 2, 4, 10, 10 and 12 seconds, completionRate is 3 of 8,
    // rounded to 38, average3 is 4 of 8, so 50, and average is 38 / 5, rounded to 8. Without
    // visits the divisor 1 gives 0 instead of NaN.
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

  // Only a bindId ties the ranking to one subject; without it no subject is handed over.
  const ranking = (call: Call, byTeam: boolean) =>
    rankingOf(call, byTeam, call.data.bindId ? subjectOf(call) : undefined)
  read(`${statics}/share/data`, (call) => ({
    rank: ranking(call, false).rank,
    deptRank: ranking(call, true).rank,
  }))
  read(`${statics}/impact/rank`, (call) => ranking(call, false))
  read(`${statics}/impact/dept/rank`, (call) => ranking(call, true))

  read(`${statics}/detail`, (call) => {
    const { subject, spread, isPart } = asked(call)
    // Only the tags switched on in the call count, and a row must carry all of them: isMany with
    // isNews keeps rows that have both.
    const tags = ['isRepeat', 'isMany', 'isNews', 'isLock'].filter((tag) => isOn(call.data[tag]))
    const found = historyOf(call, subject, spread, isPart).filter(
      ({ kind, row }) =>
        (!call.data.dataType || same(kind, call.data.dataType)) &&
        tags.every((tag) => (row as Record<string, unknown>)[tag]),
    )
    const rows = found.map(({ row }) => row)
    return paged(call, rows)
  })

  /** What those did who came by one forward. */
  read(`${statics}/next/detail`, (call) => {
    const forward = recorded(call).find(
      ({ code, behaviorType }) => same(behaviorType, 5) && code === call.data.shareCode,
    )
    if (!forward) return { list: [], total: 0 }
    const whole = spreadOf(call, forward)
    // One step down the chain: visits whose parent is forward A carry codes of their own, say B
    // and C, and the forwards and deeds kept are those under B or C. What was done under A itself
    // stays out.
    const visits = whole.visits.filter(({ parent }) => parent === forward.code)
    const codes = visits.map(({ code }) => code)
    const next: Spread = {
      visits,
      forwards: whole.forwards.filter(({ code }) => codes.includes(code)),
      deeds: whole.deeds.filter(({ code }) => codes.includes(code)),
    }
    const { type, bindId } = forward
    const found = historyOf(call, { type, bindId }, next, true)
    const rows = found.map(({ row }) => row)
    return paged(call, rows)
  })

  read(`${statics}/choroid`, (call) => {
    const subject = subjectOf(call)
    // The tree's own page names no kind: the code tells a material, an id whatever else was shared.
    const isMaterial =
      call.data.type || call.rows(materials).some(({ code }) => code === subject.bindId)
    // Without a sign of its kind, the last recorded behaviour with this bindId decides, and
    // MATERIAL if there is none.
    const type = isMaterial
      ? subject.type
      : (recorded(call).findLast(({ bindId }) => same(bindId, subject.bindId))?.type ?? MATERIAL)
    return shareTree(call, spreadOf(call, { ...subject, type }), call.text('shareCode'))
  })
})
