import { same } from '@/rules/loose'
import { area } from '../../platform'
import { table } from '../../table'
import { levels, memberships } from '../../tables/member/memberships'

/** Companies that customers have had certified: 1 under review, 2 certified. */
export const companies = table<{ id: number; uid: number; title: string; status: number }>(
  'companies',
  () => [
    { id: 801, uid: 1003, title: '晴川文化有限公司', status: 2 },
    { id: 802, uid: 1004, title: '陈立商贸工作室', status: 1 },
  ],
)

/** What a customer is to the tenant. */
export default area(({ get }) => {
  get('/api/user/levelDetails', ({ rows, visitor }) => {
    const membership = rows(memberships).find(({ uid }) => uid === visitor?.id)
    const level = rows(levels).find(({ level }) => same(level, membership?.levelGrade))
    return membership && { ...membership, levelName: level?.title, realName: visitor?.realName }
  })

  get('/api/levelStrategy/userLevelList', ({ rows }) => rows(levels))

  get('/api/morvaneCompany/info', ({ rows, visitor }) =>
    rows(companies).find(({ uid }) => uid === visitor?.id),
  )
})
