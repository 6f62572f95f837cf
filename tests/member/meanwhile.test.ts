/*
 * Hands `keepsBoth` three forms in which two people change the same record. `meanwhile` changes
 * the server's rows directly, `typed` makes another change on the page, `held` reads the rows
 * back, and `both` is what they must contain if neither change has overwritten the other.
 */
import { expect } from 'vitest'
import { staff } from '@server/tables/member/staff'
import { team } from '@server/tables/member/team'
import { memberNotes } from '@server/tables/member/members'
import { tap, type } from '../support/app'
import { keepsBoth } from '../support/meanwhile'

const MANAGER = 1005

keepsBoth({
  'a colleague with his roles': {
    route: '/team/add/add?memberId=302',
    user: MANAGER,
    shows: '角色配置',
    // `void` drops the value of the assignment, so that the function returns nothing.
    meanwhile: ({ rows }) => void (rows(team)[1]!.roleIds = [722]),
    typed: () => type('请输入姓名', '陈立新'),
    // The roles lie in the team table and the name in the staff table, so both are read.
    held: ({ rows }) => [
      rows(team)[1]!.roleIds,
      rows(staff).find(({ id }) => id === 1004)!.realName,
    ],
    both: [[722], '陈立新'],
  },
  'what staff know of a customer': {
    route: '/member/editInfo/editInfo?id=1001',
    user: MANAGER,
    shows: '已选3个标签',
    meanwhile: ({ rows }) =>
      void Object.assign(rows(memberNotes)[0]!, { remarks: '爱喝红茶', characterList: [6602] }),
    typed: () => type('输入座机号', '0571-88000000'),
    confirms: true,
    held: ({ rows }) => rows(memberNotes)[0],
    both: expect.objectContaining({
      remarks: '爱喝红茶',
      characterList: [6602],
      landline: '0571-88000000',
    }),
  },
  'labels of a customer': {
    route: '/member/label/label?edit=true&userId=1001',
    user: MANAGER,
    shows: '已选标签',
    meanwhile: ({ rows }) => void (rows(memberNotes)[0]!.characterList = [6602, 6631, 6603]),
    typed: () => tap('待跟进'),
    // Sorted, because the order of labels doesn't matter. The three set above and 6622 from the
    // tap make four.
    held: ({ rows }) => rows(memberNotes)[0]!.characterList?.toSorted(),
    both: [6602, 6603, 6622, 6631],
  },
})
