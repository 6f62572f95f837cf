/*
 * Keeps the visiting cards: reads them by visitor, by user or by card id, and lets the signed-in
 * user write his own. Reading goes through `counted`, except for the check whether a card exists.
 * Saving checks everything first and touches the table last, so a refusal changes nothing.
 */
import { same } from '@/rules/loose'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { cards, counted, type KeptCard } from '../../tables/material/cards'
import { positions } from '../../tables/material/positions'

const cardOf = ({ rows }: Call, uid: unknown): KeptCard | undefined =>
  rows(cards).find(({ userId }) => same(userId, uid as number))

/** What its owner writes on a card. */
const FIELDS = [
  'realName',
  'companyName',
  'companyLogo',
  'job',
  'msg',
  'areaCode',
  'address',
  'avatar',
  'imageMap',
  'phone',
  'wechat',
  'email',
  'qrCode',
  'brief',
  'videoId',
  'pictures',
] as const

export default area(({ get, post }) => {
  get('/api/position/list', () => positions)

  get('/api/v3/visiting/card/userInfo', (call) => counted(call, cardOf(call, call.visitor?.id)))
  get('/api/v3/visiting/card/user', (call) => counted(call, cardOf(call, call.data.userId)))
  // `id` is the id of a user here, but the id of a card in the route below.
  get('/api/v3/visiting/card/isExist', (call) => cardOf(call, call.data.id)?.id)
  get('/api/v3/visiting/card/info', (call) =>
    counted(
      call,
      call.rows(cards).find(({ id }) => same(id, call.data.id)) ?? refuse('名片不存在'),
    ),
  )

  /** Everybody has one card and changes only his own; what is not sent stays. */
  post('/api/v3/visiting/card/saveOrUpdate', (call) => {
    const { user, data, text, rows, newId } = call
    const known = cardOf(call, user.id)
    // Somebody else may have signed in on the page of a card.
    if (data.id && !same(known?.id, data.id as number)) refuse('只能修改自己的名片')
    // An empty text counts as sent and clears the field.
    const sent: Partial<KeptCard> = Object.fromEntries(
      FIELDS.filter((field) => data[field] !== undefined).map((field) => [field, text(field)]),
    )
    // An empty name that was sent is refused and doesn't fall back on the known one, since `??`
    // passes over only undefined and null.
    if (!(sent.realName ?? known?.realName)) refuse('请填写你的真实姓名')
    // Spreading counts code points, so a simple emoji is one character and not two.
    if ([...(sent.msg ?? '')].length > 30) refuse('服务寄语最多30个字')
    if (known) Object.assign(known, sent)
    else rows(cards).push({ ...sent, id: newId(), userId: user.id })
  })
})
