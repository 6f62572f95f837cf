/*
 * Lets staff turn notifications on and off, the master switch among them. Just the switches that
 * are off have a row, so without one a switch reads as open.
 */
import { isOn } from '@/rules/loose'
import { area } from '../../platform'
import { refuse } from '../../table'
import { MASTER, pushSwitches, pushTemplates } from '../../tables/account/pushSwitches'

const all = [MASTER, ...pushTemplates]

export default area(({ get, post }) => {
  get('/manage/v3/user/msg/switch', ({ rows, staff }) => {
    const off = rows(pushSwitches).filter(({ uid }) => uid === staff.id)
    return all.map((templateId) => ({
      templateId,
      isOpen: off.some((row) => row.templateId === templateId) ? 0 : 1,
    }))
  })
  post('/manage/v3/user/msg/switch', ({ rows, staff, data, text }) => {
    const templateId = text('templateId')
    if (!all.includes(templateId)) refuse('该通知不存在')
    const off = rows(pushSwitches)
    const place = off.findIndex((row) => row.uid === staff.id && row.templateId === templateId)
    // Acts only when the state changes, so repeating a request neither removes a foreign row nor
    // adds a second one.
    if (isOn(data.isOpen) && place >= 0) off.splice(place, 1)
    if (!isOn(data.isOpen) && place < 0) off.push({ uid: staff.id, templateId })
  })
})
