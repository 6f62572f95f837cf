import { cents } from '@/rules/money'
import { extras } from '../../people'
import { dateText, type Platform } from '../../platform'
import { table } from '../../table'
import { offered, products } from '../product/products'
import { offers, type Offer } from './offers'

const HOUR = 3_600_000

/** Somebody's way from the ordinary price down to the floor, with the help of friends. */
export interface Bargain {
  id: number
  offerId: number
  uid: number
  endDate: string
  /** One for each person, in cents. */
  cuts: { uid: number; amount: number; date: string }[]
}

/** So much of what is left each cut takes: the fourth reaches the floor. */
const SHARES = [0.4, 0.35, 0.5]

const cutOf = (left: number, place: number) =>
  place < SHARES.length ? Math.max(1, Math.round(left * SHARES[place]!)) : left

/** In cents: how far a price can be brought down. */
export function range({ rows }: Pick<Platform, 'rows'>, offerId: number): number {
  const offer = rows(offers).find(({ id }) => id === offerId)
  const product = rows(products).find(({ id }) => id === offer?.productId)
  return product && offer ? Math.max(0, cents(offered(product).salePrice) - cents(offer.money)) : 0
}

export const cutSoFar = ({ cuts }: Bargain): number =>
  cuts.reduce((sum, { amount }) => sum + amount, 0)

export const leftToCut = (platform: Pick<Platform, 'rows'>, bargain: Bargain): number =>
  range(platform, bargain.offerId) - cutSoFar(bargain)

/** Each day brings new ones: those of yesterday have run out. */
export const bargains = table<Bargain>(
  'bargains',
  (platform) => {
    const { now } = platform
    const others = extras(platform)
    const day = Math.floor(now() / (24 * HOUR)) * 100
    return Object.entries({ 7500: 22, 7501: 2 }).flatMap(([offerId, count]) =>
      Array.from({ length: count }, (_, index): Bargain => {
        const started = now() - (index % 18) * HOUR
        const bargain: Bargain = {
          id: day + (Number(offerId) % 10) * 50 + index,
          offerId: Number(offerId),
          uid: others[(index + 3) % others.length]!.id,
          endDate: dateText(started + 24 * HOUR),
          cuts: [],
        }
        const friends = others.slice((index % 9) + 4, (index % 9) + 4 + ((index + 2) % 5))
        for (const { id } of friends) cut(platform, bargain, id, dateText(started))
        return bargain
      }),
    )
  },
  { stays: true },
)

export const bargainOf = ({ rows }: Pick<Platform, 'rows'>, id: unknown): Bargain | undefined =>
  rows(bargains).find((bargain) => bargain.id === Number(id))

export const isGoingOn = ({ endDate }: Bargain, now: number): boolean => endDate > dateText(now)

export const ownBargain = ({ rows, now }: Platform, uid?: number, offerId?: number) =>
  rows(bargains).findLast(
    (bargain) => bargain.uid === uid && bargain.offerId === offerId && isGoingOn(bargain, now()),
  )

/** Whoever has one on this offer goes on with it. */
export function startBargain(platform: Platform, offer: Offer, uid: number): Bargain {
  const former = ownBargain(platform, uid, offer.id)
  if (former) return former
  const inADay = dateText(platform.now() + 24 * HOUR)
  const bargain: Bargain = {
    id: platform.newId(),
    offerId: offer.id,
    uid,
    endDate: inADay < offer.endTime ? inADay : offer.endTime,
    cuts: [],
  }
  platform.rows(bargains).push(bargain)
  return bargain
}

/** Brings the price down and answers by how much, in cents; whoever asks again hears of his one cut. */
export function cut(
  platform: Platform,
  bargain: Bargain,
  uid: number,
  date = dateText(platform.now()),
): number {
  const former = bargain.cuts.find((each) => each.uid === uid)
  if (former) return former.amount
  const amount = cutOf(leftToCut(platform, bargain), bargain.cuts.length)
  if (amount > 0) bargain.cuts.push({ uid, amount, date })
  return amount
}
