/*
 * Tells two upload states apart and splits the comma-joined picture text, giving an empty list for
 * none.
 */
import type { PrescriptionUpload } from '@/records/prescription'
import { same } from '../loose'

export const isPriced = ({ state }: PrescriptionUpload): boolean => same(state, 1)
export const isRejected = ({ state }: PrescriptionUpload): boolean => same(state, 2)

export const picturesOf = ({ drugImgUrl }: PrescriptionUpload): string[] =>
  (drugImgUrl ?? '').split(',').filter(Boolean)
