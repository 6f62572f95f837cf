import type { RosterDay, RosterSlot, Shift } from '@/records/clinic'
import type { Platform } from '../../platform'
import { refuse } from '../../table'
import { appointments } from '../../tables/clinic/appointments'
import { holdsNumber, registrations } from '../../tables/clinic/registrations'
import {
  dayAhead,
  isOver,
  RELEASED_DAYS,
  shiftNames,
  type KeptSlot,
} from '../../tables/clinic/roster'
import { ruleOf } from '../../tables/clinic/rules'
import { holdsPlace } from './appointments'

/** How many numbers of a slot are given out and taken, by those who hold them now. */
export function countNumbers(platform: Platform) {
  const held = new Map<number, number>()
  const hold = (slotId: number) => held.set(slotId, (held.get(slotId) ?? 0) + 1)
  for (const order of platform.rows(registrations)) if (holdsNumber(order)) hold(order.slotId)
  for (const kept of platform.rows(appointments)) if (holdsPlace(platform, kept)) hold(kept.slotId)

  const lastDays = new Map<number, string>()
  /** Until when a store gives numbers with its doctors out. */
  function lastDayOf(store: number): string {
    const days = Number(ruleOf(platform, store)?.availableDays ?? RELEASED_DAYS)
    if (!lastDays.has(store)) lastDays.set(store, dayAhead(platform, days))
    return lastDays.get(store)!
  }

  const takenOf = (slot: KeptSlot): number => slot.taken + (held.get(slot.id) ?? 0)
  /** Nothing is left of an hour that is over; below 0 it is not released. */
  function leftOf(slot: KeptSlot): number {
    if (!slot.released || (slot.expertId && slot.date > lastDayOf(slot.merchantId))) return -1
    return isOver(slot, platform.now()) ? 0 : Math.max(0, slot.released - takenOf(slot))
  }
  return { takenOf, leftOf }
}

/** Rows that are alike, in the order in which each kind first comes. */
export function grouped<Key, Row>(rows: Row[], keyOf: (row: Row) => Key): [Key, Row[]][] {
  const groups = new Map<Key, Row[]>()
  for (const row of rows) groups.set(keyOf(row), [...(groups.get(keyOf(row)) ?? []), row])
  return [...groups]
}

/** Every day from the first one on, also those on which nobody sits. */
export function daysOf(platform: Platform, slots: KeptSlot[], from: string): RosterDay[] {
  const { leftOf } = countNumbers(platform)
  const byDate = new Map(grouped(slots, ({ date }) => date))
  const days = Array.from({ length: RELEASED_DAYS + 7 }, (_, ahead) => dayAhead(platform, ahead))
  return days
    .filter((day) => !from || day >= from)
    .map((dateTime) => {
      const ofDay = byDate.get(dateTime) ?? []
      const left = ofDay.map(leftOf)
      const isReleased = left.some((each) => each >= 0)
      return {
        dateTime,
        dayOfWeek: new Date(`${dateTime}T12:00`).getDay() || 7,
        remainder: isReleased ? left.reduce((sum, each) => sum + Math.max(0, each), 0) : -1,
        money: ofDay[0]?.money ?? 0,
      }
    })
}

export function shiftsOf(platform: Platform, slots: KeptSlot[]): Shift[] {
  const { leftOf } = countNumbers(platform)
  const shown = (slot: KeptSlot): RosterSlot => ({
    id: slot.id,
    startTime: slot.startTime,
    endTime: slot.endTime,
    remainder: leftOf(slot),
  })
  return grouped(slots, ({ shift }) => shift).map(([id, timeList]) => ({
    id,
    title: shiftNames[id]!,
    timeList: timeList.map(shown),
  }))
}

/** Refuses a slot that nobody can book now. */
export function checkFree(platform: Platform, slot: KeptSlot): void {
  if (isOver(slot, platform.now())) refuse('该时段已结束，请重新选择')
  const left = countNumbers(platform).leftOf(slot)
  if (left < 0) refuse('该时段还未放号')
  if (left === 0) refuse('该时段已约满，请重新选择')
}
