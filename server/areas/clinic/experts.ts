/*
 * Answers who a customer can consult and who looks after him. The lists filter the kept experts by
 * loose comparison, since ids and fields come in with the request. The two personal answers both
 * start from the visitor's row among the carers and follow its doctorId or advisorId; without a
 * visitor or such a row they answer undefined.
 */
import type { Advisor, Doctor } from '@/records/expert'
import { same } from '@/rules/loose'
import { people } from '../../people'
import { area } from '../../platform'
import { carers, experts } from '../../tables/clinic/experts'
import { stores } from '../../tables/store/stores'

/** Whom customers can consult. */
export default area(({ get }) => {
  get('/api/v3/professional/list', ({ rows, text }) => {
    const ids = text('ids').split(',')
    return rows(experts).filter(({ id }) => ids.some((asked) => same(asked, id)))
  })

  get('/api/v3/professional/page', ({ rows, data, page }) => {
    const fields = ['merchantId', 'type', 'status'] as const
    // A field that the call leaves out or sends empty doesn't narrow the list; with only type
    // sent, merchantId and status are free.
    const found = rows(experts).filter((expert) =>
      fields.every((field) => !data[field] || same(expert[field], data[field])),
    )
    // The total is taken before paging.
    return { list: page(found), total: found.length }
  })

  get('/api/v3/user/doctor', ({ rows, visitor }): Doctor | undefined => {
    const carer = rows(carers).find(({ uid }) => uid === visitor?.id)
    const doctor = rows(experts).find(({ id }) => id === carer?.doctorId)
    return doctor && { ...doctor, username: doctor.name }
  })

  get('/api/distribution/advisorInfo', ({ rows, visitor }): Advisor | undefined => {
    const carer = rows(carers).find(({ uid }) => uid === visitor?.id)
    const advisor = rows(people).find(({ id }) => id === carer?.advisorId)
    const store = rows(stores).find(({ id }) => id === advisor?.listMerchant?.[0]?.id)
    return (
      advisor && {
        id: advisor.id,
        realName: advisor.realName ?? '',
        headUrl: advisor.avatar,
        mobile: advisor.mobile,
        label: '资深顾问,包装定制',
        merchantTitle: store?.title,
        userExtend: { label: '资深顾问,包装定制' },
      }
    )
  })
})
