/*
 * Keeps the people a user has entered, each with a checked identity number. Reading, saving and
 * deleting all start from the caller's own rows, and shown strips the owner's uid from what is
 * answered. At most one person stays the default after a new one is chosen.
 */
import { isOn } from '@/rules/loose'
import { isIdentityNumber } from '@/rules/person'
import { mobile, readFields, text } from '../../fields'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { relatives, type KeptRelative } from '../../tables/account/relatives'

const OPTIONAL = ['sex', 'age', 'birthday', 'label'] as const

/** The default one first. */
const own = (call: Call) =>
  call.own(relatives).toSorted((a, b) => Number(b.isDefault) - Number(a.isDefault))

const find = (call: Call): KeptRelative =>
  own(call).find(({ id }) => id === call.number('id')) ?? refuse('该成员不存在或已删除')

const shown = ({ uid, ...relative }: KeptRelative) => relative

/** What is left out stays as it was. */
function save(call: Call) {
  const { user, data, newId, rows } = call
  // Without an id a new record is made below; with one that isn't the caller's, find refuses.
  const known = data.id ? find(call) : undefined
  const sent = readFields(call, {
    name: text('请填写姓名', 20),
    tel: mobile(),
    idCard: text('请填写正确的身份证号码'),
  })
  if (!isIdentityNumber(sent.idCard)) refuse('请填写正确的身份证号码')
  const saved: KeptRelative = Object.assign(known ?? { id: newId(), uid: user.id }, sent)
  // Asks whether the field was sent, not whether it holds anything: an empty label is written, a
  // missing one keeps its old value.
  for (const field of OPTIONAL) if (field in data) saved[field] = call.text(field)
  saved.isDefault = isOn(data.isDefault) ? 1 : 0
  if (!known) rows(relatives).push(saved)
  // Comes after the push, so that a new record is among the rows and keeps its 1 while the others
  // go to 0.
  if (saved.isDefault) for (const other of own(call)) other.isDefault = other === saved ? 1 : 0
  return shown(saved)
}

export default area(({ get, once, createOnce }) => {
  get('/api/userDrugPeople/list', (call) => call.page(own(call)).map(shown))
  get('/api/userDrugPeople/get', (call) => shown(find(call)))
  get('/api/userDrugPeople/getDefault', (call) => {
    const standard = own(call).find(({ isDefault }) => isOn(isDefault))
    return standard && shown(standard)
  })
  // Both routes save alike, but this one answers without the record.
  createOnce('/api/userDrugPeople/save', (call) => void save(call))
  createOnce('/api/userDrugPeople/newSave', save)
  once('/api/userDrugPeople/delete', (call) => {
    const all = call.rows(relatives)
    all.splice(all.indexOf(find(call)), 1)
  })
})
