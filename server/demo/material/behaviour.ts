/*
 * Builds a past for the statistics: for each object and each sharer, one share at the root and
 * then a tree of visits below it. Codes tie the tree together, as each record names its parent's
 * code. Nothing is random, so every run gives the same tree.
 */
import type { Platform } from '../../platform'
import type { KeptBehaviour } from '../../tables/material/keptBehaviour'
import { customers } from '../member/customers'

/** An object of each kind, with the seconds that people stay. */
const objects: [type: number, bindId: string, stay: number][] = [
  [8, 'sc301', 95],
  [8, 'sc302', 40],
  [8, 'sc2821', 18],
  [8, 'sc2841', 70],
  [8, 'sc2851', 55],
  [3, '301', 62],
  [2, '8101', 48],
  [1, '2001', 35],
  [9, '3101', 30],
  [15, '8401', 240],
  [7, '3101', 25],
]

/** In three departments. */
const sharers = [1004, 1002, 1005]
const REGIONS = ['浙江杭州', '上海', '江苏苏州', '广东深圳', '四川成都']
/** Addresses that nobody has. */
const IP = '203.0.113.'

/** Some weeks of shares, each of which goes on to a third level. */
export function pastBehaviour({ daysAgo }: Platform): KeptBehaviour[] {
  const records: KeptBehaviour[] = []
  let lastId = 400_000
  const add = (record: Omit<KeptBehaviour, 'id' | 'createDate'>, days: number) =>
    records.push({ ...record, id: ++lastId, createDate: daysAgo(days) })

  objects.forEach(([type, bindId, stay], place) => {
    sharers.forEach((sharer, rank) => {
      // The groups do not overlap: customers 0 to 12, 13 to 23 and 26 to 34.
      const people = customers.slice(rank * 13, rank * 13 + 13 - rank * 2)
      const start = 27 - place * 0.7 - rank * 2.3
      const about = { type, bindId }
      const root = `D${place}${rank}`
      add({ ...about, behaviorType: 5, uid: sharer, code: root, parentCode: '' }, start)

      people.forEach(({ id: uid, daysAgo: known }, index) => {
        // The first seven came by the sharer, the others by customers who had come before them.
        const from = index < 7 ? -1 : index < 11 ? index - 7 : 7
        // The first visitor under root D00 is D00v0. Visitor 7 has D00v0 as parent, and visitors
        // 11 and 12 have D00v7; only the first sharer's group is large enough for those two.
        const code = `${root}v${index}`
        const parentCode = from < 0 ? root : `${root}v${from}`
        const shareUid = from < 0 ? sharer : people[from]!.id
        // Nobody visits before becoming known. Later visitors come 1.3 days apart, unless that
        // limit moves them.
        const days = Math.min(known, start - 1 - index * 1.3)
        const came = { ...about, uid, code, parentCode, shareUid }
        const readTime = stay + ((index * 37 + place * 11) % 60)
        const play =
          type === 15 || bindId === 'sc2821'
            ? { payDuration: index % 3 ? 6 : 2, duration: 6 }
            : undefined
        const ipRegion = REGIONS[(index + rank) % REGIONS.length]
        const ip = `${IP}${uid % 250}`
        add({ ...came, behaviorType: 4, readTime, play, ip, ipRegion }, Math.max(0.1, days))
        // Exactly the visitors that `from` can name as a parent share onwards, about 14 minutes
        // after their visit.
        if (index < 4 || index === 7) add({ ...came, behaviorType: 5 }, Math.max(0.1, days - 0.01))
        if (index % 3 === 1) add({ ...came, behaviorType: 3 }, Math.max(0.1, days - 0.005))
        if (index % 5 === 2)
          add(
            {
              ...came,
              behaviorType: 14,
              type: 7,
              bindId: '3101',
              content: '点击了《陈立》的名片',
            },
            Math.max(0.1, days - 0.004),
          )
      })
    })
  })
  // Ids follow the order of building, not that of the dates.
  return records.toSorted((a, b) => a.createDate.localeCompare(b.createDate))
}
