import { same } from '@/rules/loose'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { cards, counted, type KeptCard } from '../../tables/material/cards'

const cardOf = ({ rows }: Call, uid: unknown): KeptCard | undefined =>
  rows(cards).find(({ userId }) => same(userId, uid as number))

/** What its owner writes on a card. */
const FIELDS = [
  'realName',
  'companyName',
  'job',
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
  get('/api/v3/visiting/card/userInfo', (call) => counted(call, cardOf(call, call.visitor?.id)))
  get('/api/v3/visiting/card/user', (call) => counted(call, cardOf(call, call.data.userId)))
  get('/api/v3/visiting/card/isExist', (call) => cardOf(call, call.data.id)?.id)
  get('/api/v3/visiting/card/info', (call) =>
    counted(
      call,
      call.rows(cards).find(({ id }) => same(id, call.data.id)) ?? refuse('名片不存在'),
    ),
  )

  /** Everybody has one card and changes only his own; what is not sent stays. */
  post('/api/v3/visiting/card/saveOrUpdate', (call) => {
    const { user, data, rows, newId } = call
    const sent = Object.fromEntries(
      FIELDS.filter((field) => data[field] !== undefined).map((field) => [field, data[field]]),
    )
    const known = cardOf(call, user.id)
    if (known) Object.assign(known, sent)
    else rows(cards).push({ ...sent, id: newId(), userId: user.id })
  })
})
