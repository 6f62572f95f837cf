/** Who sells for the company, by department; the first three are people of the demo. */
export const departments = [
  { id: 7901, name: '门店运营部' },
  { id: 7902, name: '渠道销售部' },
]

export interface Salesperson {
  uid?: number
  realName: string
  deptId: number
}

export const salespeople: Salesperson[] = [
  { uid: 1002, realName: '周启明', deptId: 7901 },
  { uid: 1004, realName: '陈立', deptId: 7902 },
  { realName: '赵一鸣', deptId: 7901 },
  { realName: '孙晓芸', deptId: 7902 },
  { realName: '吴桐', deptId: 7901 },
  { realName: '郑书亚', deptId: 7902 },
  { realName: '冯越', deptId: 7902 },
]
