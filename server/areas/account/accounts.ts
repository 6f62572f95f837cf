import type { User } from '@/records/user'
import { isMobile } from '@/rules/person'
import { LONGEST_NAME, readSent, text } from '../../fields'
import { people, tokens, withCode } from '../../people'
import { area, type Call } from '../../platform'
import { mergeAccount } from '../../steps/account/merging'
import { holdings } from '../../steps/loyalty/holdings'
import { refer } from '../../steps/promotion/referrals'
import { inviterOf } from '../../tables/promotion/earners'
import { refuse } from '../../table'
import { arrivals, messagingAccounts, pushDevices } from '../../tables/account/accounts'
import { isAboutMember, memberOf, memberRecord, saveMember } from '../../tables/member/members'
import { levelName } from '../../tables/member/memberships'
import { runsStore } from '../../tables/member/staff'
import { parameters } from '../../tables/parameters'

const find = ({ rows }: Call, id?: number) => rows(people).find((person) => person.id === id)

function register(call: Call, known: Partial<User>): User {
  const id = call.newId()
  const person = withCode({
    id,
    nickName: `用户${String(id).slice(-4)}`,
    registerTime: call.daysAgo(0),
    isDistriUser: 0,
    listMerchant: [],
    ...known,
  })
  call.rows(people).push(person)
  call.rows(arrivals).push({ uid: id, portType: APP, resourceType: '' })
  return person
}

/** The door of whoever registers here. */
const APP = 9

/** The user record of a sign-in, with a token of its own. */
function admit(call: Call, person: User): User {
  const token = `user-${person.id}-${crypto.randomUUID()}`
  call.rows(tokens).push({ token, uid: person.id })
  refer(call, person)
  return { ...person, token }
}

/** The typed phone number. Any code of digits is right here: no message is really sent. */
function verifiedMobile({ text }: Call): string {
  if (!isMobile(text('mobile'))) refuse('手机号格式不正确')
  if (!/^\d{4,6}$/.test(text('code'))) refuse('验证码错误')
  return text('mobile')
}

/** The number that an account of the messaging platform is registered with. */
function mobileOf(openId: string): string {
  let digits = 7
  for (const letter of openId) digits = (digits * 31 + letter.charCodeAt(0)) % 100_000_000
  return `139${String(digits).padStart(8, '0')}`
}

/** Who an account of the messaging platform belongs to; a new one gets a user without a phone. */
function ownerOf(call: Call, openId: string): User {
  if (!openId) refuse('授权已失效，请重试')
  const accounts = call.rows(messagingAccounts)
  const known = find(call, accounts.find((account) => account.openId === openId)?.uid)
  if (known) return known
  const person = register(call, { isTmpAccount: 1 })
  accounts.push({ openId, uid: person.id })
  return person
}

/** Every code is another one; the account stands before the dot. */
const accountOf = ({ text }: Call): string => text('code').split('.')[0]!

/** Gives the user this phone. Where an older account has it, that one is his from now on. */
function bind(call: Call, mobile: string): User {
  const { user, rows } = call
  const owner = rows(people).find((person) => person.mobile === mobile)
  if (!owner || owner === user) return Object.assign(user, { mobile, isTmpAccount: 0 })
  if (user.mobile) refuse('该手机号已绑定其他账号')
  mergeAccount(call.platform, user, owner)
  return owner
}

const profile = {
  avatar: text('', 1000),
  nickName: text('', LONGEST_NAME),
  realName: text('', LONGEST_NAME),
  cardNo: text('', 30),
  gender: text(),
  birthday: text(),
  district: text(),
  areaAdd: text(),
  address: text(),
}

/** Who works in a store that he may not run has no desk there. */
const ownRecord = (call: Call, user: User): User => ({
  ...user,
  listMerchant: user.listMerchant?.filter(({ id }) => runsStore(call, user.id, id)),
})

export default area(({ get, post }) => {
  const sendCode = ({ text }: Call) => {
    if (!isMobile(text('mobile'))) refuse('手机号格式不正确')
  }
  post('/api/sms/login', sendCode)
  post('/api/send/bind/mobile', sendCode)

  post('/api/mobileLogin', (call) => {
    const mobile = verifiedMobile(call)
    const known = call.rows(people).find((person) => person.mobile === mobile)
    return admit(call, known ?? register(call, { mobile }))
  })
  post('/api/wxapp/login', (call) => admit(call, ownerOf(call, call.text('openId'))))
  post('/api/wechat/loginV2', (call) => admit(call, ownerOf(call, accountOf(call))))
  /** Somebody has come by what was shared with him: he is known from now on, and who brought him. */
  post('/api/v2/login', (call) => refer(call, ownerOf(call, accountOf(call))))
  post('/api/login', (call) => admit(call, ownerOf(call, call.text('encryptedData'))))

  post('/api/bind/mobile', (call) => admit(call, bind(call, verifiedMobile(call))))
  const bindOwn = (field: string) => (call: Call) => {
    if (!call.text(field)) refuse('授权已失效，请重试')
    const mobile = mobileOf(call.text(field))
    const { visitor } = call
    // A visitor, and whoever has a phone already, only fills a form with it.
    if (visitor) refer(call, visitor.mobile ? visitor : bind(call, mobile))
    return { mobile }
  }
  post('/api/program/mobile', bindOwn('code'))
  post('/api/weixin/mobile', bindOwn('encryptedData'))

  get('/api/user/my', (call) => {
    const { visitor } = call
    const level = visitor && levelName(call.platform, visitor.id)
    return visitor && { ...ownRecord(call, visitor), level, ...holdings(call, visitor) }
  })
  get('/api/user/info', (call) => {
    const { userId } = call.data
    if (isAboutMember(call, userId)) return memberRecord(call, memberOf(call, userId))
    const inviter = find(call, inviterOf(call, call.user.id))
    return { ...ownRecord(call, call.user), pid: inviter?.id ?? 0, pname: inviter?.nickName }
  })
  post('/api/user/save', (call) => {
    const { user, data } = call
    if (isAboutMember(call, data.id)) return saveMember(call)
    Object.assign(user, readSent(data, profile))
  })
  post('/api/equipmentCode/save', ({ user, rows, text, request }) => {
    const equipmentCode = text('equipmentCode')
    const sent = request.headers.get('authorityToken')
    Object.assign(
      rows(tokens).find(({ token }) => token === sent)!,
      { equipmentCode },
    )
    const known = rows(pushDevices).find((device) => device.equipmentCode === equipmentCode)
    if (known) known.uid = user.id
    else rows(pushDevices).push({ uid: user.id, equipmentCode })
  })

  post('/api/v3/distribution/lock', (call) => refer(call, call.user))
  /** How he came first stays; a source is noted once there is one. */
  post('/api/v3/application/behavior/saveUserResourcePort', ({ user, rows, text, number }) => {
    const resourceType = text('resourceType')
    const known = rows(arrivals).find(({ uid }) => uid === user.id)
    if (known) known.resourceType ||= resourceType
    else rows(arrivals).push({ uid: user.id, portType: number('portType'), resourceType })
  })

  const parameter = ({ rows }: Call, type: string) =>
    rows(parameters).find((row) => row.type === type)?.value ?? ''
  get('/api/protocol', (call) => parameter(call, 'PROTOCOL'))
  get('/api/params/value', (call) => parameter(call, call.text('type')))
  get('/api/aboutAs', () => ({
    name: 'Morvane云平台',
    recordNumber: '浙ICP备2023000088号',
    hotLine: '400-000-0088',
    aboutAs: '<p>Morvane云平台为品牌与门店连接商品、包装与客户。</p>',
  }))
})
