/*
 * Lists, saves and deletes departments; saving renames when an id is sent and otherwise creates.
 * Staff records refer to a department by name but team members by id, so a rename has to carry the
 * name over, and deletion checks the ids.
 */
import { same } from '@/rules/loose'
import { readFields, text } from '../../fields'
import { sentValues } from '../../lines'
import { area } from '../../platform'
import { refuse } from '../../table'
import { mustHave } from '../../tables/member/members'
import { departments } from '../../tables/member/roles'
import { acting, staff } from '../../tables/member/staff'
import { team } from '../../tables/member/team'

/** The company's departments and their groups. */
export default area(({ get, post, createOnce }) => {
  get('/manage/dept/list', (call) => acting(call) && call.rows(departments))
  createOnce('/manage/dept/save', (call) => {
    mustHave(call, 'sys:dept:update')
    const { name } = readFields(call, { name: text('请输入部门名称', 30) })
    if (call.data.id) {
      const department = call.rows(departments).find(({ id }) => same(id, call.data.id))
      if (!department) return refuse('该部门已被删除')
      // Must run before the department gets its new name, as staff are found by the old one.
      for (const person of call.rows(staff))
        if (person.deptName === department.name) person.deptName = name
      department.name = name
      return undefined
    }
    // Groups are read only on creation; a rename leaves the children alone. Blank names are
    // dropped.
    const groups = sentValues(call.data.children).map((group) => String(group).trim())
    const children = groups.filter(Boolean).map((name) => ({ id: call.newId(), name }))
    call.rows(departments).push({ id: call.newId(), name, children })
    return undefined
  })
  post('/manage/dept/delete', (call) => {
    mustHave(call, 'sys:dept:update')
    const all = call.rows(departments)
    const place = all.findIndex(({ id }) => same(id, call.data.id))
    if (place < 0) return
    // A department that still has members is kept, so no deptId is left pointing nowhere.
    if (call.rows(team).some(({ deptId }) => deptId === all[place]!.id))
      refuse('该部门还有成员，不能删除')
    all.splice(place, 1)
  })
})
