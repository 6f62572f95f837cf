import type { BusinessMessage } from '@/records/staff'
import { people } from '../../people'
import { dateText, type Platform } from '../../platform'
import { table } from '../../table'
import { runsStore } from './staff'

interface SentMessage extends BusinessMessage {
  uid: number
}

const MINUTE = 60_000

/** What the demo's people have been told. */
const demoMessages = table<SentMessage>(
  'businessMessages',
  ({ now }) => {
    const sent = (
      id: number,
      uid: number,
      minutesAgo: number,
      [businessType, templateType]: [number | string, number],
      brief: string,
      isRead: number | string = 0,
      /** The order, request or customer that it speaks of. */
      about?: number,
    ): SentMessage => ({
      id,
      uid,
      businessType,
      templateType,
      brief,
      isRead,
      time: dateText(now() - minutesAgo * MINUTE, 'Y-M-D h:m'),
      extras: JSON.stringify({ id: about }),
    })
    return [
      sent(6101, 1002, 12, [6, 1], '苏雨晴 支付了订单，洗手液等 2 件，请尽快发货', 0, 5009),
      sent(6102, 1002, 95, ['7', 8], '陈立 申请退款 168.00 元，请尽快处理', 0, 5902),
      sent(6103, 1002, 60 * 26, [8, 9], '桂花乌龙 库存不足 10 件，记得补货', '1'),
      sent(6104, 1004, 60 * 6, [9, 10], '知夏 浏览并分享了您发出的《一枚小标签》'),
      sent(6105, 1004, 60 * 26, [1, 7], '新素材《新人礼包上线》已上架，快去分享', 1),
      sent(6106, 1005, 8, [2, 6], '来自官网的新线索：求购定制礼盒 5000 套'),
      sent(6107, 1005, 44, [4, 4], '知夏 今天成为会员，来和她打个招呼', 0, 1101),
      sent(6108, 1005, 60 * 3, [5, 2], '门店收款 1,280.00 元已到账', '0'),
    ]
  },
  { stays: true, daily: true },
)

/** What has happened since, the latest first. */
export const businessMessages = table<SentMessage>('newMessages', () => [], {
  ownerOf: ({ uid }) => uid,
})

type News = Pick<BusinessMessage, 'businessType' | 'templateType' | 'brief'>
type About = { id?: number }

/** Tells somebody who works for a business; `about` is the order or request that he opens by it. */
export function tell({ rows, newId, now }: Platform, uid: number, news: News, about: About = {}) {
  const time = dateText(now(), 'Y-M-D h:m')
  const extras = JSON.stringify({ id: about.id })
  rows(businessMessages).unshift({ id: newId(), uid, ...news, isRead: 0, time, extras })
}

/** Tells all who run a store. */
export function tellStore(
  platform: Platform,
  storeId: number | undefined,
  news: News,
  about: About,
) {
  for (const { id, listMerchant } of platform.rows(people))
    if (listMerchant?.some((store) => store.id === storeId && runsStore(platform, id, store.id)))
      tell(platform, id, news, about)
}

/** What somebody has been told, the latest first. */
export const messagesOf = ({ rows }: Pick<Platform, 'rows'>, uid: number | undefined) =>
  [...rows(businessMessages), ...rows(demoMessages)].filter((message) => message.uid === uid)
