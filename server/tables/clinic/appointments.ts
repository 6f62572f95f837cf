/*
 * Keeps customers' appointments for services in a table that starts with one visit of twenty days
 * ago, confirmed and served. What somebody asks for is a part of what is kept, so `isOver` can
 * judge a mere wish and a stored appointment alike. `isTherapist` looks at a person instead and
 * needs no more than type and status.
 */
import type { Relative } from '@/records/relative'
import { appointmentTypes as T } from '@/rules/clinic/appointment'
import { readDate } from '@/rules/dates'
import { isOn, same } from '@/rules/loose'
import { table } from '../../table'

/** What somebody wants: when, where, with whom, for whom. */
export interface Booking {
  slotId: number
  merchantId: number
  date: string
  startTime: string
  endTime: string
  therapist?: { id: number; name: string }
  people: Pick<Relative, 'id' | 'name' | 'sex' | 'birthday' | 'tel'>[]
  quantity: number
}

export interface KeptAppointment extends Booking {
  id: number
  uid: number
  type: number
  productId: number
  skuId: number
  /** The order that pays it, with its line. */
  orderId?: number
  orderProductId?: number
  isCancelled?: boolean
  isConfirm: -1 | 0 | 1
  isServed?: boolean
  reason?: string
  createDate: string
}

export const appointments = table<KeptAppointment>(
  'appointments',
  ({ daysAgo }) => [
    {
      id: 3901,
      uid: 1001,
      type: T.atStore,
      productId: 2110,
      skuId: 211000,
      slotId: 0,
      merchantId: 15,
      date: daysAgo(20).slice(0, 10),
      startTime: '18:30',
      endTime: '19:30',
      therapist: { id: 2605, name: '宋小暖' },
      people: [{ id: 2801, name: '林小满', sex: 0, birthday: '1992-05-18', tel: '13800000001' }],
      quantity: 1,
      isConfirm: 1,
      isServed: true,
      createDate: daysAgo(22),
    },
  ],
  { stays: true },
)

/**
 * The end itself already counts as over: an appointment until 19:30 is over at 19:30 sharp. `now`
 * is in milliseconds, like `getTime()`.
 */
export const isOver = ({ date, endTime }: Booking, now: number): boolean =>
  readDate(`${date} ${endTime}`).getTime() <= now

/**
 * Doctors among the experts carry type 1 and fail the first test, whatever their status.
 */
export const isTherapist = ({ type, status }: { type: number; status: number }) =>
  same(type, 2) && isOn(status)
