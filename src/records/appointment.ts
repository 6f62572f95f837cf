import type { Loose } from './loose'
import type { Relative } from './relative'

/** A service of a store that is booked for a day and an hour. */
export interface Appointment {
  id: number
  serviceName: string
  productPic?: string
  /** JSON text of the specification, or "DEFAULT_SKU". */
  properties?: string
  productId: Loose
  skuId?: Loose
  /** The order line that it draws on. */
  orderProductId?: Loose
  /** Vouchers of that line that are still open. */
  scCount?: Loose
  /** 0 cancelled, 1 valid. */
  status: Loose
  /** The store's answer: -1 none yet, 0 refused, 1 confirmed. */
  isConfirm: Loose
  /** 1: served. */
  state: Loose
  /** Why the store refused. */
  reason?: string
  /** 1 by a service card, 2 paid online with its order, 3 bought earlier, 4 to be paid at the store. */
  type: Loose
  /** JSON text of `AppointmentInfo`. */
  appointmentInfo: string
}

export interface AppointmentInfo {
  merchant?: { title?: string; address?: string; contactTel?: string; lat?: Loose; lng?: Loose }
  date?: string
  startTime?: string
  endTime?: string
  doctorName?: string
  currentQuantity?: Loose
  peopleDTOS?: Pick<Relative, 'name' | 'sex' | 'birthday' | 'tel'>[] | null
}

/** A service that was bought and is not used yet. */
export interface BoughtService {
  productId: Loose
  orderProductId: Loose
  quantity?: Loose
  opQuantity?: Loose
  title: string
  pic?: string
  properties?: string
}

export interface ServiceRow {
  id: number
  skuId: Loose
  title: string
  pic?: string
  properties?: string
  salePrice: Loose
  marketPrice?: Loose
}

export interface ServiceCategory {
  label: string
  /** 0: all services. */
  value: Loose
  total: Loose
  /** The first of them. */
  responseList?: ServiceRow[] | null
}

/** A service as a store sells it. */
export interface StoreService {
  id: number
  title: string
  pic?: string
  actualPrice: Loose
  market_money?: Loose
  /** 0 without a limit. */
  maxBuy?: Loose
  stock: Loose
}

export interface Therapist {
  id: number
  name: string
  label?: string
  headUrl?: string
}
