/*
 * Tells which doctors sit where and when, and how many of their numbers are gone. Most answers
 * narrow the roster first, by department, store, day and doctor, and then group what remains by
 * department, day, shift or place. Counts come from countNumbers, so all answers about a platform
 * share one way of counting. The calls under sysUser show an expert under his id among the staff,
 * and findExpert accepts either id, so both kinds can be sent back.
 */
import type { DoctorGroup, OtherShift } from '@/records/clinic'
import { same } from '@/rules/loose'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { departments, departmentTree, leaves } from '../../tables/clinic/departments'
import { experts, staffContact, type KeptExpert } from '../../tables/clinic/experts'
import { countNumbers, daysOf, grouped, shiftsOf } from '../../steps/clinic/numbers'
import { holdsNumber, registrations } from '../../tables/clinic/registrations'
import { endOf, roster, startOf, type KeptSlot } from '../../tables/clinic/roster'
import { ruleOf } from '../../tables/clinic/rules'
import { stores } from '../../tables/store/stores'

/** An expert by his own id, or by the one that he has among the staff. */
export const findExpert = ({ rows }: Pick<Call, 'rows'>, id: unknown): KeptExpert | undefined =>
  rows(experts).find((expert) => same(expert.id, String(id)) || same(expert.sysUid, String(id)))

/** A department with those below it; all of them where none is named. */
function departmentIds({ rows, data }: Call): number[] {
  const all = rows(departments)
  // Only one level down is included: for department 3 with children 7 and 8 the answer is 3, 7 and
  // 8, but not what lies below 7.
  const isAsked = ({ id, parentId }: (typeof all)[number]) =>
    !data.departmentId || same(id, data.departmentId) || same(parentId, data.departmentId)
  return all.filter(isAsked).map(({ id }) => id)
}

/** Hours with doctors, as the call narrows them down. */
function hoursOfDoctors(call: Call): KeptSlot[] {
  const { rows, data } = call
  const asked = departmentIds(call)
  // An unknown doctor leaves this undefined, and then no slot matches, because slots without an
  // expert are already out.
  const expert = data.professionalId && findExpert(call, data.professionalId)
  // Store, day and doctor narrow the hours only when they are sent.
  return rows(roster).filter(
    (slot) =>
      slot.expertId &&
      (!data.merchantId || same(slot.merchantId, data.merchantId)) &&
      (!data.dutyDate || slot.date === data.dutyDate) &&
      (!data.professionalId || slot.expertId === (expert as KeptExpert | undefined)?.id) &&
      asked.includes(slot.departmentId!),
  )
}

/** Who sits when and where. */
export default area(({ get }) => {
  // The departments are cut down to the store's own before the tree is built from them.
  get('/api/v3/unified/tree/list/listDepartment', ({ rows, data }) =>
    departmentTree(
      rows(departments).filter(({ merchantIds }) =>
        merchantIds.some((id) => same(id, data.merchantId)),
      ),
    ),
  )
  get('/api/v3/unified/tree/list/departmentInfo', ({ rows, number }) => {
    const found = rows(departments).find(({ id }) => id === number('id')) ?? refuse('科室不存在')
    return { name: found.name, score: found.score }
  })

  /** Every doctor of a department has his row, also when he doesn't sit at this store that day. */
  get('/api/v3/professional/listRostering', (call): DoctorGroup[] => {
    const { rows, data, text, platform } = call
    const { leftOf } = countNumbers(platform)
    const asked = departmentIds(call)
    const search = text('search').trim()
    // These hours are already narrowed to the day and store, and serve only for counting; who gets
    // a row is decided from the whole roster below.
    const slots = hoursOfDoctors(call)
    // Starts from 0, so a doctor without hours gets zeros.
    const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)
    const groups = leaves(rows(departments))
      .filter(
        ({ id, merchantIds }) =>
          asked.includes(id) && merchantIds.some((store) => same(store, data.merchantId)),
      )
      .map(({ id, name }) => {
        const isOfIt = (slot: KeptSlot) => slot.departmentId === id
        // Membership comes from any slot on any day at any store, which is what keeps a row for a
        // doctor who is absent that day.
        const members = new Set(
          rows(roster)
            .filter(isOfIt)
            .map(({ expertId }) => expertId),
        )
        // The department's name is part of the searched text, so a search for it keeps all its
        // doctors. Missing labels join as empty text, and an empty search matches everybody.
        const doctorList = rows(experts)
          .filter((expert) => members.has(expert.id))
          .filter((expert) =>
            [name, expert.name, expert.label, expert.projects].join(' ').includes(search),
          )
          .map((expert) => {
            // Slots for which leftOf is negative are left out of both sums.
            const own = slots.filter((slot) => slot.expertId === expert.id && leftOf(slot) >= 0)
            const receivedNum = sum(own.map(({ released }) => released))
            // surplusNum is the difference, so it tells how many numbers are gone and not how many
            // remain. Two slots releasing 10 and 8, with 4 and 8 left, give receivedNum 18 and
            // surplusNum 6.
            const left = sum(own.map(leftOf))
            return {
              id: expert.id,
              name: expert.name,
              headUrl: expert.headUrl,
              label: expert.label,
              brief: expert.projects?.replace(/<[^>]+>/g, ''),
              specialLabel: expert.projects?.replace(/<[^>]+>/g, '').replaceAll('、', ','),
              receivedNum,
              surplusNum: receivedNum - left,
            }
          })
        return { label: name, value: id, doctorList }
      })
    // Departments without a matching doctor disappear only in a search; otherwise they stay with
    // an empty list.
    return search ? groups.filter(({ doctorList }) => doctorList.length) : groups
  })

  get('/api/v3/professional/getInfo', (call) => {
    // The id among the staff is taken out here and doesn't reach the answer.
    const { sysUid, ...expert } = findExpert(call, call.data.id) ?? refuse('专家不存在')
    const booked = call
      .rows(registrations)
      .filter((order) => order.expertId === expert.id && holdsNumber(order))
    // Both figures rest on the expert's id, so they stay steady between calls, and only real
    // bookings raise the first. Id 10 with 4 bookings gives 1200 + 3 × 86 + 4 = 1462, and 300 + 10
    // = 310.
    return {
      ...expert,
      registerNum: 1200 + (expert.id % 7) * 86 + booked.length,
      evaluateNum: 300 + (expert.id % 90),
    }
  })

  get('/api/rostering/v3/getRosteringDay', (call) =>
    daysOf(call.platform, hoursOfDoctors(call), call.text('startDate')),
  )
  get('/api/rostering/v3/getShiftData', (call) => shiftsOf(call.platform, hoursOfDoctors(call)))

  get('/api/rostering/v3/getDoctorRecentShift', (call): OtherShift[] => {
    const { rows } = call
    // One entry for each pair of store and department, such as "3 7". Later slots replace earlier
    // ones under the same key, which doesn't matter as only the two ids are read.
    const places = new Map(
      hoursOfDoctors(call).map((slot) => [`${slot.merchantId} ${slot.departmentId}`, slot]),
    )
    // The lookups expect that stores and departments named in the roster exist in their tables.
    return [...places.values()].map(({ merchantId, departmentId }) => ({
      merchantId,
      merchantName: rows(stores).find(({ id }) => id === merchantId)!.title,
      departmentId: departmentId!,
      departmentName: rows(departments).find(({ id }) => id === departmentId)!.name,
    }))
  })

  get('/api/rostering/v3/register/getRule', (call) => {
    // Any type other than 2 is treated as 1.
    const rule = ruleOf(call, call.data.merchantId, same(call.data.type, 2) ? 2 : 1)
    if (!rule) return null
    // These three fields are held back; whatever else a rule has goes to the app, so a new field
    // would be shown too.
    const { merchantId, kind, refundRadio, ...terms } = rule
    return terms
  })

  // The online registration asks by the doctor's id among the staff

  const asUser = ({ sysUid, name, headUrl, departmentName, label, projects }: KeptExpert) => ({
    id: sysUid,
    realName: name,
    headUrl,
    departmentName,
    userExtend: { label, projects, brief: `<p>${name}，${departmentName}，从业二十年。</p>` },
  })

  get('/api/v3/sysUser/getDoctor', (call) => {
    const { rows, data } = call
    const asked = departmentIds(call)
    // Unlike in hoursOfDoctors, day and store are required here: without a date that equals a
    // slot's, nobody is found.
    const sitting = rows(roster).filter(
      (slot) =>
        slot.date === data.dateTime &&
        same(slot.merchantId, data.merchantId) &&
        slot.expertId &&
        asked.includes(slot.departmentId!),
    )
    // Going through the experts gives each doctor once, however many slots he has that day.
    return rows(experts)
      .filter(({ id }) => sitting.some(({ expertId }) => expertId === id))
      .map(asUser)
  })
  /** Those of the store, and whoever sits there on some days. */
  get('/api/v3/sysUser/getDoctorV2', ({ rows, data, page }) => {
    // Used for slots and for experts, as both carry a merchantId.
    const isHere = ({ merchantId }: { merchantId: number }) => same(merchantId, data.merchantId)
    const sitting = new Set(
      rows(roster)
        .filter(isHere)
        .map(({ expertId }) => expertId),
    )
    // Paging comes before the reshaping, so only the page that is asked for is mapped.
    return page(rows(experts).filter((expert) => isHere(expert) || sitting.has(expert.id))).map(
      asUser,
    )
  })
  /** An expert, or somebody else of the staff who looks after customers. */
  get('/api/v3/sysUser/info', (call) => {
    const expert = findExpert(call, call.data.id)
    // Experts take precedence; the rest of the staff is tried only when no expert has the id.
    if (!expert) return staffContact(call, call.data.id) ?? refuse('医生不存在')
    const store = call.rows(stores).find(({ id }) => id === expert.merchantId)
    const { wechatQrcode } = expert
    return { ...asUser(expert), merchantTitle: store?.title, wechatQrcode }
  })

  /** His days at a store, or anywhere where none is named. */
  get('/api/rostering/v3/getDoctorRostering', (call) => {
    const { rows, data, page, platform } = call
    const expert = findExpert(call, data.sysUid)
    const { takenOf, leftOf } = countNumbers(platform)
    // An unknown doctor leads to an empty list here, not to a refusal.
    const own = rows(roster).filter(
      (slot) =>
        slot.expertId &&
        slot.expertId === expert?.id &&
        leftOf(slot) >= 0 &&
        (!data.merchantId || same(slot.merchantId, data.merchantId)),
    )
    // A page counts days, not slots, so a day is never split. surplusNo again tells the numbers
    // gone, capped at those released: 12 taken of 10 shows as 10.
    return page(grouped(own, ({ date }) => date)).map(([dateTime, slots]) => ({
      dateTime,
      rosteringList: slots.map((slot) => ({
        id: slot.id,
        startTime: startOf(slot),
        endTime: endOf(slot),
        receivedNo: slot.released,
        surplusNo: Math.min(slot.released, takenOf(slot)),
        money: slot.money,
      })),
    }))
  })
})
