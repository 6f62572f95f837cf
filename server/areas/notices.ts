/*
 * Answers two lookups of message templates from constants held in memory: the whole list of
 * service notices by kind of business, and a single clinic template by its key. Neither reads or
 * changes a table.
 */
import { area } from '../platform'
import { choiceOf } from '../lines'

/** Templates of the service notices that the tenant sends, by the kind of business. */
const templates = [
  { bsusinessType: 3, sendTemplateId: 'notice-order-paid' },
  { bsusinessType: '4', sendTemplateId: 'notice-order-shipped' },
  { bsusinessType: 5, sendTemplateId: '' },
  { bsusinessType: 6, sendTemplateId: 'notice-refund' },
  { bsusinessType: 7, sendTemplateId: 'notice-pickup' },
  { bsusinessType: 9, sendTemplateId: 'notice-prescription' },
  { bsusinessType: 11, sendTemplateId: 'notice-prescription-checked' },
  { bsusinessType: 24, sendTemplateId: 'notice-points' },
]

const clinic: Record<string, string> = {
  SM_REGISTERED: 'notice-registered',
  SM_APPOINTMENT: 'notice-appointment',
}

export default area(({ get }) => {
  get('/api/wxmes/querylist', () => templates)
  // A key that `clinic` doesn't hold falls back to an empty string, so the caller gets an answer
  // instead of an error.
  get('/api/v3/msg/getProgramTemplate', ({ text }) => choiceOf(clinic, text('templateId')) ?? '')
})
