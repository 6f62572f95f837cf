import type { Loose } from './loose'

/** A visit to the dentist, asked for without an hour. */
export interface Reservation {
  id: number
  storeName: string
  serialNumber: Loose
  serviceTitle?: string
  /** "2024-01-05" */
  appointmentTime: string
  name: string
  phone: string
  brief: string
  /** 3 to come, 7 done, 8 cancelled. */
  state: Loose
}
