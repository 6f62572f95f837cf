/*
 * Stores a feedback message with its sender's id, which stays undefined for a guest; the name,
 * phone and text fields share one refusal message.
 */
import { mobile, readFields, text } from '../../fields'
import { area } from '../../platform'
import { feedback } from '../../tables/account/feedback'

export default area(({ once }) => {
  once('/api/feedback', (call) => {
    const { rows, visitor, newId } = call
    const incomplete = '请填写完整的反馈信息'
    const sent = readFields(call, {
      name: text(incomplete),
      mobile: mobile(incomplete),
      text: text(incomplete),
    })
    rows(feedback).push({ id: newId(), uid: visitor?.id, ...sent })
  })
})
