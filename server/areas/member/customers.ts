/*
 * Serves staff who look after customers: lists by level, store, holder or day, one customer's
 * assets, orders and behaviour, and changes to level, adviser and labels. Lists start from
 * membersOf or foundMembers and are narrowed here, while routes about one customer first resolve
 * him with memberOf. Changing a level or an adviser needs a right checked by mustHave before
 * anything is written. Writes change the arrays and objects from call.rows in place, so later
 * calls read the new state from the same tables.
 */
import type { User } from '@/records/user'
import { dateText } from '@/rules/dates'
import { isOn, same } from '@/rules/loose'
import { newEnd } from '@/rules/member/member'
import { isWithin } from '@/rules/periods'
import { listedDays } from '../../days'
import { area, type Call } from '../../platform'
import { holdings } from '../../steps/loyalty/holdings'
import { stateOfUse } from '../../steps/loyalty/serviceCards'
import { activeMembers, foundMembers } from '../../steps/member/customers'
import { behaviourRecord, deedsOf } from '../../steps/member/visitors'
import { orderRecord } from '../../steps/order/orderRecord'
import { refuse } from '../../table'
import { arrivals } from '../../tables/account/accounts'
import { carers } from '../../tables/clinic/experts'
import { cardUses } from '../../tables/loyalty/serviceCards'
import { labelGroups, labels } from '../../tables/member/labels'
import {
  adviserOf,
  memberOf,
  memberRow,
  membersOf,
  mustHave,
  noteOf,
  ownerOf,
} from '../../tables/member/members'
import { levels, memberships } from '../../tables/member/memberships'
import { acting, askedStores, managedStores, runStores } from '../../tables/member/staff'
import { strategyOf } from '../../tables/member/strategies'
import { memberOfTeam, teamRows } from '../../tables/member/team'
import { orders } from '../../tables/order/orders'

/**
 * Dates are compared as text, which gives the right order only while they are written year first.
 * Rows without a date go last, and the given array stays as it was.
 */
const newest = <Row extends { createDate?: string }>(rows: Row[]): Row[] =>
  rows.toSorted((a, b) => (b.createDate ?? '').localeCompare(a.createDate ?? ''))

/**
 * Only the first of the asked stores counts; without a merchantId the members pass unchanged.
 */
const ofStore = (call: Call, members: User[]) => {
  const [asked] = call.data.merchantId ? askedStores(call) : []
  return asked ? members.filter(({ merchantId }) => same(merchantId, asked)) : members
}

export default area(({ get, post, once }) => {
  get('/api/user/countLevelUser', (call) => {
    const members = ofStore(call, membersOf(call))
    // A membership points to its level by levelGrade, which equals the level's number and not its
    // id.
    const grade = (uid: number) => call.rows(memberships).find((row) => row.uid === uid)?.levelGrade
    return call.rows(levels).map(({ id, title, pic, level }) => ({
      id,
      title,
      frontCover: pic,
      countPerson: members.filter((person) => same(grade(person.id), level)).length,
    }))
  })

  get('/api/v3/user/list', (call) => {
    const { level, port, isMobile } = call.data
    const arrived = (uid: number) => call.rows(arrivals).find((row) => row.uid === uid)?.portType
    // The call names a level by id, so it is first translated to the number that memberships keep:
    // id 7 with level 3 finds those whose levelGrade is 3. An unknown id finds nobody, rather than
    // everybody.
    const asked = call.rows(levels).find(({ id }) => same(id, level))
    const grade = (uid: number) => call.rows(memberships).find((row) => row.uid === uid)?.levelGrade
    const members = ofStore(call, foundMembers(call)).filter(
      ({ id, mobile }) =>
        (!isOn(isMobile) || mobile) &&
        (!port || same(arrived(id), port)) &&
        (!level || (asked && same(grade(id), asked.level))),
    )
    return {
      list: call.page(members).map((person) => memberRow(call, person)),
      total: members.length,
    }
  })

  get('/manage/index/distriList', (call) => {
    const { id: own } = acting(call)
    const { relationType, belong, isMobile } = call.data
    const [first, last] = listedDays(call)
    const chosen = call.text('userList').split(',').filter(Boolean)
    // The call sends ids of team members, while customers are tied to a uid. Ids that match no
    // member drop out, but chosen keeps them, so a list of unknown ids finds nobody instead of
    // lifting the filter.
    const holders = chosen.flatMap((id) => memberOfTeam(call, id)?.uid ?? [])
    const members = foundMembers(call).filter(({ id, mobile, registerTime }) => {
      // Relation 3 looks at the adviser, any other at the owner. With belong on, the caller's own
      // customers are meant and userList is ignored; a customer without a holder is not listed in
      // either case.
      const holder = same(relationType, 3) ? adviserOf(call, id) : ownerOf(call, id)?.id
      const isAsked = isOn(belong)
        ? holder === own
        : !chosen.length || holders.includes(holder ?? 0)
      return holder && isAsked && (!isOn(isMobile) || mobile) && isWithin(registerTime, first, last)
    })
    return activeMembers(call, members)
  })

  get('/api/user/assets', (call) => {
    const person = memberOf(call, call.data.uid)
    const { balance, coupon } = holdings(call, person)
    // Uses are counted by card: five uses in state 1 that belong to two order products give a
    // cardCount of 2.
    const left = call
      .rows(cardUses)
      .filter((use) => use.uid === person.id && stateOfUse(call, use) === 1)
    const cardCount = new Set(left.map(({ orderProductId }) => orderProductId)).size
    return { balance, couponCount: coupon, cardCount }
  })

  once('/api/levelStrategy/manualChangeLevel', (call) => {
    mustHave(call, 'app:user:change:level')
    const { rows, now } = call
    const { id: uid } = memberOf(call, call.data.userId)
    const strategy = strategyOf(call, call.data.strategyId)
    // Relies on the levelId of a strategy naming a level that exists.
    const level = rows(levels).find(({ id }) => id === strategy.levelId)!
    const held = rows(memberships).find((row) => row.uid === uid)
    // The new end is worked out from the membership as it stands, so this must come before held is
    // overwritten below.
    const expireTime = dateText(newEnd(held, level, Number(strategy.day), now))
    const changed = { levelGrade: level.level, expireTime }
    // Keeps one membership per customer: an existing one is changed and retains its cardNo. A new
    // one gets a number built from both ids, such as MV10035202 for customer 1003 and strategy
    // 5202.
    if (held) Object.assign(held, changed)
    else rows(memberships).push({ uid, cardNo: `MV${uid}${strategy.id}`, ...changed })
    noteOf(call, uid).levelStrategyId = strategy.id
  })

  // The journey

  get('/api/v3/application/behavior/selectAuthUserLog', (call) => {
    const deeds = deedsOf(call, [memberOf(call, call.data.userId)])
    return {
      list: call.page(deeds).map((deed) => behaviourRecord(call, deed)),
      total: deeds.length,
    }
  })

  /** Orders of a customer in the stores that the caller looks after. */
  const ordersOf = (call: Call) => {
    const { id } = memberOf(call, call.data.uid)
    // An order must belong to the customer and to a managed store, so the same customer can show
    // different orders to different callers.
    const managed = managedStores(call)
    return newest(
      call
        .rows(orders)
        .filter(
          ({ uid, merchantId }) => uid === id && managed.some((one) => one.id === merchantId),
        ),
    )
  }
  /** Whoever runs no store hands nothing out there, and reads no code. */
  get('/api/order/vipList', (call) => {
    const own = runStores(call).map(({ id }) => id)
    return call.page(ordersOf(call)).map((order) => {
      // The code is taken out for everybody and put back only for orders of a store that the
      // caller runs; managing a store is enough to see the order without it.
      const { code, ...record } = orderRecord(order, call)
      return own.includes(order.merchantId) ? { ...record, code } : record
    })
  })

  // Advisers

  get('/api/v3/manager/user/conditionEmployee', (call) => {
    acting(call)
    const search = call.text('search').trim()
    const advisers = teamRows(call).filter(({ record, member }) =>
      `${record.realName} ${member.mobile}`.includes(search),
    )
    // The gender goes out one higher than it is kept, so 0 becomes 1. Both ids are sent: id is the
    // one of the team member, which userRelatedAdvisor expects as advisorId.
    const list = call.page(advisers).map(({ member, record, person }) => ({
      id: member.id,
      uid: member.uid,
      headUrl: person.avatar,
      gender: Number(member.gender) + 1,
      realName: record.realName,
      mobile: member.mobile,
      createDate: member.createDate,
    }))
    return { list, total: advisers.length }
  })
  post('/api/v3/manager/user/userRelatedAdvisor', (call) => {
    mustHave(call, 'app:user:service:change')
    const { id: uid } = memberOf(call, call.data.uid)
    // The id of the team member is turned into his uid, since that is what carers keep and what
    // adviser filters compare.
    const advisorId = memberOfTeam(call, call.data.advisorId)?.uid ?? refuse('请选择服务顾问')
    const known = call.rows(carers).find((row) => row.uid === uid)
    if (known) known.advisorId = advisorId
    else call.rows(carers).push({ uid, advisorId })
  })

  // Labels

  get('/api/v3/industry/label/list', (call) => {
    acting(call)
    // Labels in a group are left out here; they come nested in their group from the labelGroup
    // list.
    return call.rows(labels).filter(({ groupId }) => !groupId)
  })
  get('/api/v3/industry/labelGroup/list', (call) => {
    acting(call)
    return call.rows(labelGroups).map((group) => ({
      ...group,
      labels: call.rows(labels).filter(({ groupId }) => groupId === group.id),
    }))
  })
  once('/api/v3/industry/label', (call) => {
    acting(call)
    // Without a groupId the labels stand outside any group. A group named in the call must still
    // exist, or the labels would show in neither list.
    const groupId = call.number('groupId')
    if (groupId && !call.rows(labelGroups).some(({ id }) => id === groupId))
      refuse('该标签类型已删除')
    const names = call.text('label').split(',')
    // One call can create several labels: "a, ,b" gives a and b, as blank parts fall out. Only the
    // first is sent back, though all are stored.
    const created = names.flatMap((name) => {
      const label = name.trim().slice(0, 50)
      return label ? { id: call.newId(), label, groupId, authId: 1 } : []
    })
    if (!created.length) refuse('请输入标签')
    call.rows(labels).push(...created)
    return created[0]
  })
  once('/api/v3/industry/labelGroup', (call) => {
    acting(call)
    const groupName = call.text('groupName').trim().slice(0, 10) || refuse('请输入标签类型')
    call.rows(labelGroups).push({ id: call.newId(), groupName, authId: 1 })
  })

  const remove = <Row extends { id: number; authId?: unknown }>(call: Call, rows: Row[]) => {
    acting(call)
    const place = rows.findIndex(({ id }) => same(id, call.data.id))
    // Deleting what is already gone passes quietly. An authId of 0 marks a system label; those
    // created here get 1 and can be removed.
    if (place < 0) return
    if (same(rows[place]!.authId as number, 0)) refuse('系统标签不能删除')
    rows.splice(place, 1)
  }
  post('/api/v3/industry/label/delete', (call) => remove(call, call.rows(labels)))
  post('/api/v3/industry/labelGroup/delete', (call) => {
    // This must come first: for a system group refuse ends the call here, and its labels stay
    // untouched.
    remove(call, call.rows(labelGroups))
    const kept = call.rows(labels).filter(({ groupId }) => !same(groupId, call.data.id))
    // Empties and refills the same array, because the table is that array and a new one would not
    // reach it. The labels of the deleted group go with it.
    call.rows(labels).splice(0, Infinity, ...kept)
  })
  post('/manage/customer/saveLabel', (call) => {
    const { id } = memberOf(call, call.data.userId)
    // The list sent replaces the former one, so leaving all labels out clears it.
    noteOf(call, id).characterList = call.text('labelId').split(',').filter(Boolean).map(Number)
  })
})
