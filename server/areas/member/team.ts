/*
 * Manages the people of a company: listing, adding, changing and removing them within the seats
 * bought. One member is spread over three tables, joined by the same number: people holds the
 * front user, staff the working record, and team the phone, department and roles. Changes must
 * keep these in step, which is why adding, changing and removing go through giveWork, keepStaff,
 * hire, replace and dismiss besides touching the team. Rights, seats and input are checked before
 * the first write, so a refused call leaves nothing half done.
 */
import { html } from 'hono/html'
import { isOn, same } from '@/rules/loose'
import { mobile, readFields, text } from '../../fields'
import { outsidePage } from '../../outside'
import { people } from '../../people'
import { area, type Call } from '../../platform'
import { dismiss, hire, replace } from '../../steps/member/team'
import { giveWork, keepStaff } from '../../steps/member/work'
import { refuse } from '../../table'
import { mustHave } from '../../tables/member/members'
import { roles } from '../../tables/member/roles'
import { acting, managedStores, staff } from '../../tables/member/staff'
import {
  memberOfTeam,
  seats,
  seatsTaken,
  team,
  teamRows,
  type TeamMember,
} from '../../tables/member/team'

/**
 * The id of the seats for staff, the same 2 that the valid route takes as its type.
 */
const EMPLOYEE = 2

/**
 * The code after it counts on refuse not returning, so callers can use the member without a check.
 */
const known = (call: Call, id: unknown): TeamMember =>
  memberOfTeam(call, id) ?? refuse('该成员已被删除')

/**
 * Full means that taken seats have reached those bought: 5 bought and 5 taken is full, 4 taken is
 * not. A kind without a row is never full.
 */
const isFull = (call: Call, kind: unknown) =>
  call
    .rows(seats)
    .some(({ id, bought }) => same(id, kind as number) && bought <= seatsTaken(call, id))

/** The front user whom the form binds; nobody works for the company twice. */
function boundUser(call: Call, member?: TeamMember) {
  const person = call.rows(people).find(({ id }) => same(id, call.data.userId))
  if (!person) return refuse('请绑定前端用户')
  // When a member is edited he is passed in, so his own entry does not count as a clash and he can
  // keep his user.
  const isTaken = call.rows(team).some((one) => one.uid === person.id && one !== member)
  return isTaken ? refuse('该用户已是企业成员') : person
}

const askedRoles = (call: Call) => {
  const ids = call.text('roleIds').split(',')
  // The roles come in the order of the table, not of the call, and ids that match no role drop
  // out. That fixed order lets the save route compare role lists as text.
  return call.rows(roles).filter(({ id }) => ids.includes(String(id)))
}

/**
 * Shared by adding and changing, so both hold a member to the same limits.
 */
const fields = { realName: text('请输入姓名', 30), mobile: mobile('请输入11位有效手机号') }

/** The people of the company: who they are, and what they may do. */
export default area(({ get, post, once, platform }) => {
  get('/manage/user/list', (call) => {
    acting(call)
    const rows = teamRows(call)
    const list = call.page(rows).map(({ member, record }) => ({
      id: member.id,
      uid: member.uid,
      realName: record.realName,
      deptName: record.deptName,
    }))
    return { list, total: rows.length }
  })

  get('/manage/user/corpsV2', (call) => {
    acting(call)
    const { merchantId } = call.data
    return teamRows(call)
      .filter(
        // Who has no store of his own works for all of them.
        ({ person: { listMerchant = [] } }) =>
          !merchantId ||
          !listMerchant.length ||
          listMerchant.some(({ id }) => same(id, merchantId)),
      )
      .map(({ member, record, person }) => ({
        id: member.id,
        headUrl: person.avatar,
        realName: record.realName,
        nickName: record.nickName,
        mobile: member.mobile,
        superAdmin: record.superAdmin,
        identity: record.identity,
        merchantTitle: person.listMerchant?.[0]?.title,
      }))
  })

  get('/manage/user/info', (call) => {
    acting(call)
    const member = known(call, call.data.id)
    // The number sent is that of the team member; his uid leads to the other two records.
    const record = call.rows(staff).find(({ id }) => id === member.uid)
    const person = call.rows(people).find(({ id }) => id === member.uid)
    return {
      realName: record?.realName,
      mobile: member.mobile,
      gender: member.gender,
      deptId: member.deptId,
      identity: record?.identity,
      userId: member.uid,
      userName: `${person?.nickName} ${person?.mobile}`,
      roleIds: member.roleIds.join(','),
    }
  })

  /** Customers by the beginning of their phone number. */
  get('/manage/user/search', (call) => {
    mustHave(call, 'sys:user:update')
    const search = call.text('search').trim()
    // Under four characters nobody is found, and never more than ten are sent: 138 gives nothing,
    // 1381 the first ten numbers that begin so.
    if (search.length < 4) return []
    return call
      .rows(people)
      .filter(({ mobile }) => mobile?.startsWith(search))
      .slice(0, 10)
      .map(({ id, nickName, mobile }) => ({ id, value: `${nickName} ${mobile}` }))
  })

  get('/manage/role/list', (call) => {
    acting(call)
    return call
      .rows(roles)
      .filter(({ isHidden }) => !isHidden)
      .map(({ id, name, remark }) => ({ id, name, remark }))
  })

  post('/api/sms/bind', (call) => void readFields(call, { mobile: mobile() }))

  once('/manage/user/code/save', (call) => {
    mustHave(call, 'sys:user:update')
    const { realName, mobile } = readFields(call, fields)
    if (isFull(call, EMPLOYEE)) refuse('员工席位不足，请联系商务人员购买席位')
    if (!/^\d{4,6}$/.test(call.text('code'))) refuse('验证码错误')
    const person = boundUser(call)
    const merchantId = call.data.merchantIds
    const managed = managedStores(call)
    // Stores are drawn from those the caller manages, so he cannot hand out others. Without a
    // named store the new member gets all of them.
    const given = merchantId ? managed.filter(({ id }) => same(id, merchantId)) : managed
    const chosen = askedRoles(call)
    const record = {
      id: person.id,
      superAdmin: 0,
      identity: 1,
      realName,
      nickName: person.nickName,
      companyName: acting(call).companyName,
      permissions: [],
    }
    // The record goes to giveWork while its permissions are still empty, and only then to
    // keepStaff; the team row and hire follow once it is kept.
    giveWork(call, record, chosen)
    keepStaff(call, person.id, record)
    call.rows(team).push({
      id: call.newId(),
      uid: person.id,
      mobile,
      gender: call.number('gender'),
      roleIds: chosen.map(({ id }) => id),
      createDate: call.daysAgo(0),
    })
    hire(call, person, call.user, given)
  })

  post('/manage/user/save', (call) => {
    mustHave(call, 'sys:user:update')
    const { realName, mobile } = readFields(call, fields)
    const member = known(call, call.data.id)
    // Relies on each team member having a staff record under his uid.
    const record = call.rows(staff).find(({ id }) => id === member.uid)!
    // Only a super admin may change the entry of another super admin.
    if (isOn(record.superAdmin) && !isOn(acting(call).superAdmin)) refuse('您没有权限')
    const person = boundUser(call, member)
    // Has to be worked out before the last line gives the member his new uid, after which the two
    // would always be equal.
    const isAnother = person.id !== member.uid
    if (isAnother) replace(call, record, person, call.user)
    const chosen = askedRoles(call)
    const ids = chosen.map(({ id }) => id)
    // Work is given anew only when the person or the roles differ, so correcting a name or phone
    // leaves it alone. The comparison works because both lists stem from askedRoles and share its
    // order.
    if (isAnother || ids.join() !== member.roleIds.join()) giveWork(call, record, chosen)
    record.realName = realName
    Object.assign(member, { uid: person.id, mobile, gender: call.number('gender'), roleIds: ids })
  })

  once('/manage/user/delete', (call) => {
    mustHave(call, 'sys:user:delete')
    const member = known(call, call.data.ids)
    if (member.uid === acting(call).id) refuse('不能删除自己')
    // indexOf compares by identity, so known must return the very object held in the table and not
    // a copy.
    call.rows(team).splice(call.rows(team).indexOf(member), 1)
    // The staff side is undone after the team row is gone; the uid is still at hand in member.
    dismiss(call, member.uid)
  })

  /** Whether the seats for promoters (1) or for staff (2) are taken. */
  get('/api/v3/distribution/valid', (call) => isFull(call, call.data.type))

  platform.roles.push({
    title: '平台：企业席位',
    rows: (all) =>
      all.rows(seats).map((kind) => ({
        text: `${kind.name}席位：已用 ${seatsTaken(all, kind.id)}，共 ${kind.bought}`,
        steps: {
          // Sets the bought seats to the number taken, which makes isFull true at once and lets
          // the refusal be seen.
          占满: () => void (kind.bought = seatsTaken(all, kind.id)),
          // From 5 of 5 this leads to 5 of 15, so members can be added again.
          增购十个: () => void (kind.bought += 10),
        },
      })),
  })

  /** Where an invitation to the company leads. */
  platform.app.get('/outside/h5/pages/appInvite/index', ({ req }) =>
    outsidePage(
      '加入企业',
      html`<p>${req.query('name') ?? ''} 邀请您加入企业，请联系他为您开通成员身份。</p>`,
    ),
  )
})
