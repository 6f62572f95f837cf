import type { Loose } from './loose'

/** An illness that the user can name as diagnosed. */
export interface DiseaseTag {
  name: string
  /** The prescription partner's; typed ones and those of drug labels have none. */
  id: Loose
  active: boolean
}

/** A drug of an order, as the doctor reads it. */
export interface PrescriptionDrug {
  drugName?: string
  number: Loose
  unit?: string
  spec?: string
  imgUrl?: string
  /** The illnesses that it is meant for: "急性咽炎,中耳炎". */
  label?: string
}

/** The doctor on duty. */
export interface ConsultationDoctor {
  id: Loose
  /** His name in chats. */
  uuid: string
  name: string
  img?: string
  depart?: string
  title?: string
  goodAt?: string
}

/** What was said before the doctor himself came. */
export interface DialogueMessage {
  /** "1" the patient, "0" the doctor's side. */
  isMember: '0' | '1'
  msg: string
  type: 'TIMTextElem'
  flow: 'in' | 'out'
  nextShow?: boolean
}

/** A photographed paper prescription that a store is to fill. */
export interface PrescriptionUpload {
  id: number
  /** Addresses of its pictures, joined by ",". */
  drugImgUrl: string
  /** 1: the store decocts the medicine. */
  isFrying: Loose
  isPregnant: Loose
  remarks?: string
  /** 0 under review, 1 priced, 2 rejected. */
  state: Loose
  reason?: string
  /** The order that carries its price. */
  orderId?: Loose
  createDate: string
  phone?: string
  addressDTO?: { address: string; house?: string; name?: string; phone?: string }
}
