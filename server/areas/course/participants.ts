import type { PersonField } from '@/records/contest'
import { problemOf } from '@/rules/course/contests'
import { same } from '@/rules/loose'
import { listOf, readFields, text } from '../../fields'
import { area } from '../../platform'
import { personField } from '../../steps/course/signUps'
import { refuse } from '../../table'
import { participants } from '../../tables/course/contests'

const shown = ({ uid, ...participant }: { uid: number; id: number }) => participant

/** People whom a customer signs up for contests. */
export default area(({ get, createOnce }) => {
  get('/api/v3/matchParticipant/list', (call) => call.own(participants).map(shown))

  get('/api/v3/matchParticipant/info/:id', (call) => {
    const found = call.own(participants).find(({ id }) => same(id, call.data.id))
    return found && shown(found)
  })

  createOnce('/api/v3/matchParticipant', (call) => {
    const { data, user, rows, newId } = call
    const fields = listOf(
      { ...personField, required: (value) => (same(value as number, 1) ? 1 : 0) },
      '请填写报名信息',
    )(data.params)
    const problem = problemOf(fields as PersonField[])
    if (problem) refuse(problem)
    const sent = {
      ...readFields(call, { realName: text('', 40), mobile: text(), idNumber: text() }),
      params: JSON.stringify(fields),
    }
    const known = call.own(participants).find(({ id }) => same(id, data.id))
    if (data.id && !known) refuse('该人员不存在')
    if (known) Object.assign(known, sent)
    else rows(participants).push({ id: newId(), uid: user.id, ...sent })
  })
})
