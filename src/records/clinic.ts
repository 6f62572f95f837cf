import type { Loose } from './loose'
import type { Store } from './store'

/** A department of a store; the first level may have others below it. */
export interface Department {
  label: string
  /** Its id; empty for all departments. */
  value: Loose
  children?: Department[] | null
}

/** A doctor as the roster of a day lists him. */
export interface RosterDoctor {
  id: number
  name: string
  headUrl?: string
  /** Titles joined by ",". */
  label?: string
  brief?: string
  /** What he is known for, joined by ",". */
  specialLabel?: string
  /** Numbers that were given out for the day, and how many of them are taken. */
  receivedNum: Loose
  surplusNum: Loose
}

export interface DoctorGroup {
  label: string
  value: Loose
  doctorList?: RosterDoctor[] | null
}

export interface DoctorDetail extends Pick<RosterDoctor, 'id' | 'name' | 'headUrl' | 'label'> {
  registerNum?: Loose
  evaluateNum?: Loose
}

export interface RosterDay {
  /** "2024-01-05" */
  dateTime: string
  /** 1 Monday to 7 Sunday. */
  dayOfWeek: Loose
  /** Numbers left: 0 full, below 0 not released yet. */
  remainder: Loose
  money?: Loose
}

export interface RosterSlot {
  id: number
  startTime: string
  endTime: string
  remainder: Loose
}

export interface Shift {
  id: number
  title: string
  timeList?: RosterSlot[] | null
}

/** Where else a doctor sits on a day. */
export interface OtherShift {
  merchantId: Loose
  merchantName: string
  departmentId: Loose
  departmentName: string
}

/** A store's terms for bookings. */
export interface BookingRule {
  availableDays?: Loose
  /** 0: what is paid can't be given back. */
  isAllowCancel?: Loose
  /** So many days before the visit, until this time of day. */
  cancelDays?: Loose
  cancelTimes?: string
  /** 1 online, 2 at the store, 3 both. */
  payType?: Loose
}

/** What was chosen on a doctor's roster. */
export interface ChosenVisit {
  timeObj: Shift
  timeListObj: RosterSlot
  departmentName: string
  departmentId: Loose
  merchant: Partial<Store>
  doctorInfo: Partial<DoctorDetail>
  /** The day. */
  data: string
  money?: Loose
}

/** What a registration is for; the two roads to the clinic name the doctor differently. */
export interface Visit {
  diagnosisNo?: Loose
  doctorName?: string
  sysUidName?: string
  doctorTitle?: string
  headUrl?: string
  departmentName?: string
  /** "2024-01-05 09:30:00" */
  startTime: string
  endTime: string
}

export interface Registration {
  id: number
  /** 1 to be paid, 4 the visit lies ahead, 7 seen, 8 cancelled, from 30 on given back. */
  state: Loose
  stateName: string
  /** 2: the patient did not come. */
  appointmentState?: Loose
  money: Loose
  merchantName: string
  /** `history`: JSON text of the visit. */
  products?: { history: string }[] | null
  /** JSON text of the patient: `name` `phone` `sex`. */
  params?: string
}

export interface RegistrationDetail extends Registration {
  merchantId: Loose
  address?: string
  merchantPhone?: string
  lat?: Loose
  lng?: Loose
}

/** A doctor as one of the tenant's staff. */
export interface DoctorUser {
  id: number
  realName?: string
  nickName?: string
  headUrl?: string
  userExtend?: {
    /** Titles joined by ",". */
    label?: string
    /** Rich text, as is `brief`. */
    projects?: string
    brief?: string
  } | null
}

export interface DutySlot {
  id: number
  /** "2024-01-05 09:30:00" */
  startTime: string
  endTime: string
  /** Numbers that were given out, and how many of them are taken. */
  receivedNo: Loose
  surplusNo: Loose
  money?: Loose
}

export interface DutyDay {
  dateTime: string
  rosteringList?: DutySlot[] | null
}
