import { same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { area } from '../../platform'
import { commissions, distribution, type Commission } from '../../tables/promotion/distribution'

const sum = (rows: Commission[]): string =>
  yuan(rows.reduce((total, { money }) => total + cents(money), 0))

export default area(({ get, post }) => {
  post('/api/distribution/config', ({ rows }) => rows(distribution)[0])

  get('/api/v3/distribution/commission/data', ({ rows, visitor }) => {
    const own = rows(commissions).filter(({ uid }) => uid === visitor?.id)
    return {
      estimate: sum(own),
      settled: sum(own.filter(({ isSettled }) => !isSettled)),
      withdrawal: sum(own.filter(({ isSettled, isWithdrawn }) => isSettled && !isWithdrawn)),
    }
  })

  /** A promoter as others see him; nobody else has such a record. */
  get('/api/distribution/getLevel', ({ visitor }) =>
    visitor && same(visitor.isDistriUser, 2)
      ? {
          avatar: visitor.avatar,
          nickName: visitor.nickName,
          distriLevel: { title: '金牌推广员' },
        }
      : null,
  )
})
