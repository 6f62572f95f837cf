/*
 * Keeps the business cards and works out their figures afresh each time a card is shown. A kept
 * row holds no counts. For one card, counted gathers the rows of `before` and the deeds that
 * cardRecords puts into the same form, then takes each figure from that one list.
 */
import type { Card } from '@/records/card'
import { same } from '@/rules/loose'
import type { Call } from '../../platform'
import { codePicture } from '../codes'
import { OUTSIDE, table } from '../../table'
import { before } from './behaviour'
import { CARD, cardRecords, VIEW } from './cardRecords'
import { LIKE } from './deeds'

/**
 * Left out of the kept row and put back by counted; a new figure has to be added in both places.
 */
type Counted = 'person' | 'thumbs' | 'isThumbs' | 'todayBrowse' | 'browse' | 'share'

/** As it is kept; its figures are counted. */
export interface KeptCard extends Omit<Card, Counted> {
  id: number
  userId: number
}

/** Electronic business cards of people who sell. */
export const cards = table<KeptCard>(
  'cards',
  () => [
    {
      id: 3101,
      userId: 1004,
      realName: '陈立',
      companyName: 'Morvane云平台',
      companyLogo: `${OUTSIDE}/static/logo.png`,
      job: '客户顾问',
      msg: '把好茶装进好盒子',
      avatar: `${OUTSIDE}/static/avatar/chen.png`,
      imageMap: `${OUTSIDE}/static/avatar/chen.png`,
      phone: '13800000004',
      wechat: 'chenli-morvane',
      email: 'chenli@morvane.test',
      qrCode: codePicture('加陈立为好友'),
      brief: '<p>做了八年包装，懂茶也懂盒子。有定制、送礼的想法，随时找我聊。</p>',
      videoId: `${OUTSIDE}/static/video/tea.mp4`,
      pictures: ['tea-field_1', 'gift-workshop_1', 'sunrise_1']
        .map((name) => `${OUTSIDE}/static/article/${name}.png`)
        .join(','),
    },
  ],
  { ownerOf: ({ userId }) => userId, onceBy: ({ userId }) => [userId] },
)

/**
 * Holds for both sources, since cardRecords has already turned a forward's 6 among the deeds into
 * 5.
 */
const FORWARD = 5

/** A card with what became of it, as this visitor sees it. */
export function counted(call: Call, card: KeptCard | undefined): Card | undefined {
  if (!card) return undefined
  // A deed keeps bindId as text while a card's id is a number, so the ids are compared loosely.
  const about = [...call.rows(before), ...cardRecords(call)].filter(
    ({ type, bindId }) => type === CARD && same(bindId, card.id),
  )
  const done = (behavior: number) => about.filter(({ behaviorType }) => behaviorType === behavior)
  // Three views by two people give browse 3 and person 2.
  const views = done(VIEW)
  const today = call.platform.today()
  return {
    ...card,
    person: new Set(views.map(({ uid }) => uid)).size,
    browse: views.length,
    todayBrowse: views.filter(({ createDate }) => createDate.startsWith(today)).length,
    share: done(FORWARD).length,
    thumbs: done(LIKE).length,
    isThumbs: done(LIKE).some(({ uid }) => uid === (call.visitor?.id ?? 0)),
  }
}
