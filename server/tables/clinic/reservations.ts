/*
 * Keeps visits to the dentist, along with the services that each store offers for them. The
 * dentist's front desk lists the visits still to come, and its single step sets a visit to done,
 * which takes it off the list.
 */
import type { Reservation } from '@/records/reservation'
import type { Role } from '../../backstage'
import { table } from '../../table'

/**
 * The front desk shows only this state; done and cancelled visits are left out.
 */
export const TO_COME = 3
export const DONE = 7
export const CANCELLED = 8

export interface KeptReservation extends Reservation {
  uid: number
  state: number
  merchantId: number
  reason?: string
}

/** What each store's dentist can be asked for. */
export const dentalServices = table<{ id: number; title: string; merchantIds: number[] }>(
  'dentalServices',
  () => [
    { id: 401, title: '洗牙', merchantIds: [11, 15] },
    { id: 402, title: '补牙', merchantIds: [11, 15] },
    { id: 403, title: '牙齿矫正咨询', merchantIds: [11] },
    { id: 404, title: '儿童涂氟', merchantIds: [11] },
    { id: 405, title: '牙周护理', merchantIds: [15, 22] },
  ],
  { settings: true },
)

/**
 * The one starting row is already done, so the front desk has nothing to do until somebody books.
 */
export const reservations = table<KeptReservation>(
  'reservations',
  ({ daysAgo }) => [
    {
      id: 3951,
      uid: 1001,
      merchantId: 11,
      storeName: 'Morvane云平台旗舰店',
      serialNumber: 6,
      serviceTitle: '洗牙',
      appointmentTime: daysAgo(120).slice(0, 10),
      name: '林小满',
      phone: '13800000001',
      brief: '半年一次的例行洗牙',
      state: DONE,
    },
  ],
  { stays: true },
)

/** Plays the dentist's front desk. */
export const dentist: Role = {
  title: '诊所：看牙',
  // The step changes the kept row and not a copy made for the list.
  rows: ({ rows }) =>
    rows(reservations)
      .filter(({ state }) => state === TO_COME)
      .map((kept) => ({
        text: `看牙${kept.id} ${kept.name} ${kept.appointmentTime} ${kept.serviceTitle ?? ''}`,
        steps: { 已完成: () => void (kept.state = DONE) },
      })),
}
