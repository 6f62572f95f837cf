import type { Loose } from '@/records/loose'
import type {
  ConsultationDoctor,
  DialogueMessage,
  DiseaseTag,
  PrescriptionDrug,
} from '@/records/prescription'
import { same } from '@/rules/loose'
import { getStorage, removeStorage, setStorage } from './request'

/**
 * A consultation on its way from the form to the doctor. It speaks of an illness, so it stands in no
 * page's address; it is kept for a reload of the browser.
 */
export interface Consultation {
  orderId: Loose
  /** Who takes the drugs. */
  uId: Loose
  diagnosis: DiseaseTag[]
  txtdrugs: PrescriptionDrug[]
  doctor: ConsultationDoctor
  /** Once it was handed to the doctor. */
  talk?: {
    comunicationid: string
    sdkAppID: Loose
    userSig: string
    identifier: string
    msg: DialogueMessage[]
  }
}

export const keepConsultation = (consultation: Consultation): void =>
  setStorage('consultation', consultation)

/** The one about this order, if it is still under way. */
export function consultationOf(orderId: Loose | undefined): Consultation | undefined {
  const kept = getStorage<Consultation | ''>('consultation')
  return kept && same(kept.orderId, orderId) ? kept : undefined
}

export const dropConsultation = (): void => removeStorage('consultation')
