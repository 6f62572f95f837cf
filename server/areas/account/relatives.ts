import { isOn } from '@/rules/loose'
import { isIdentityNumber, isMobile } from '@/rules/person'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { relatives, type KeptRelative } from '../../tables/account/relatives'

const FIELDS = ['name', 'tel', 'idCard', 'sex', 'age', 'birthday', 'label'] as const

/** The default one first. */
const own = (call: Call) =>
  call.own(relatives).toSorted((a, b) => Number(b.isDefault) - Number(a.isDefault))

const find = (call: Call): KeptRelative =>
  own(call).find(({ id }) => id === call.number('id')) ?? refuse('该成员不存在或已删除')

const shown = ({ uid, ...relative }: KeptRelative) => relative

/** What is left out stays as it was. */
function save(call: Call) {
  const { user, data, text, newId, rows } = call
  const known = data.id ? find(call) : undefined
  if (!text('name').trim()) refuse('请填写姓名')
  if (!isMobile(text('tel'))) refuse('请填写正确的手机号')
  if (!isIdentityNumber(text('idCard'))) refuse('请填写正确的身份证号码')
  const saved: KeptRelative = known ?? { id: newId(), uid: user.id, name: '' }
  for (const field of FIELDS) if (field in data) saved[field] = text(field)
  saved.isDefault = isOn(data.isDefault) ? 1 : 0
  if (!known) rows(relatives).push(saved)
  if (saved.isDefault) for (const other of own(call)) other.isDefault = other === saved ? 1 : 0
  return shown(saved)
}

export default area(({ get, post }) => {
  get('/api/userDrugPeople/list', (call) => call.page(own(call)).map(shown))
  get('/api/userDrugPeople/get', (call) => shown(find(call)))
  get('/api/userDrugPeople/getDefault', (call) => {
    const standard = own(call).find(({ isDefault }) => isOn(isDefault))
    return standard && shown(standard)
  })
  post('/api/userDrugPeople/save', (call) => void save(call))
  post('/api/userDrugPeople/newSave', save)
  post('/api/userDrugPeople/delete', (call) => {
    const all = call.rows(relatives)
    all.splice(all.indexOf(find(call)), 1)
  })
})
