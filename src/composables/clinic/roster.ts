import { computed } from 'vue'
import { useConfig } from '@/app/config'
import { useKept } from '@/composables/kept'
import { thisPage } from '@/kit/page'
import { navigateTo } from '@/kit/pages'
import type { RosterDay, RosterSlot, Shift } from '@/records/clinic'
import type { Store } from '@/records/store'
import { dayOf } from '@/rules/clinic/roster'
import { isOn, same } from '@/rules/loose'
import { getMerchant } from '@/utils/merchant'
import { getStorage, type Data } from '@/utils/request'
import { formatTimeComm } from '@/utils/util'
import { useRecord } from '../record'

export const todayText = (): string => formatTimeComm(new Date(), 'Y-M-D')

/** The store where a number is taken: the customer's choice, else the platform's own. */
export async function currentStore(): Promise<Store | undefined> {
  const kept = getStorage<Store | ''>('MERCHANT') || getStorage<Store | ''>('defaultMerchant')
  return kept || (await getMerchant())
}

/** Some tenants leave their customers no choice. */
export function useStoreChoice() {
  const { config } = useConfig()
  const isFixed = computed(
    () => isOn(config.value.User_Limit_Store) || same(config.value.Many_Store, 0),
  )
  return {
    isFixed,
    changeStore: () => void (isFixed.value || navigateTo('/merchant/nearby/nearby')),
  }
}

/** What a page keeps of a roster; the next page reads the selection. */
export const rosterFields = <Selection extends { timeListObj: RosterSlot }>() => ({
  today: todayText(),
  /** The chosen day. */
  searchDate: todayText(),
  selectObj: {} as Partial<Selection>,
})

/**
 * Days and the hours of the chosen one. Hours belong to the day and the place that they were asked
 * for: while others are on their way there are none to choose from.
 */
export function useRoster(
  data: {
    today: string
    searchDate: string
    selectObj: { timeObj?: Shift; timeListObj?: RosterSlot }
  },
  paths: { days: string; shifts: string },
  query: () => Data,
) {
  const page = thisPage()
  useKept(data, ['searchDate', 'selectObj'], { whole: ['selectObj'] })
  const days = useRecord<RosterDay[]>(paths.days, () => ({ ...query(), startDate: data.today }))
  const shifts = useRecord<Shift[]>(
    paths.shifts,
    () => ({ ...query(), dutyDate: data.searchDate }),
    { take: lookForChosen },
  )
  const forget = (record: object) =>
    Object.assign(record, { value: undefined, isMissing: false, hasFailed: false })

  /** Somebody else may have taken its last number since. */
  function lookForChosen(found: Shift[]) {
    const { timeObj, timeListObj: chosen } = data.selectObj
    if (!chosen) return
    const shift = found.find(({ id }) => id === timeObj?.id)
    const slot = shift?.timeList?.find(({ id }) => id === chosen.id)
    const isTaken = Number(chosen.remainder) > 0 && !(Number(slot?.remainder) > 0)
    if (slot && !isTaken) data.selectObj.timeListObj = slot
    else data.selectObj = {}
  }

  async function load(): Promise<void> {
    data.today = todayText()
    const found = await days.load()
    if (!found) return
    // Another store may not list the chosen day, and it may be over.
    if (!dayOf(found, data.searchDate))
      page.setData({ searchDate: found[0]!.dateTime, selectObj: {} })
    await shifts.load()
  }

  async function chooseDay(day: string): Promise<void> {
    data.searchDate = day
    data.selectObj = {}
    forget(shifts)
    await shifts.load()
  }

  /** Another place: neither its days nor its hours are known. */
  function restart(): Promise<void> {
    data.selectObj = {}
    forget(days)
    forget(shifts)
    return load()
  }
  return { days, shifts, load, chooseDay, restart }
}
