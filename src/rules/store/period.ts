/** How far back the pages of a store look, with the days of each choice. */
export const daysBack = [
  { title: '近3天', days: 3 },
  { title: '近7天', days: 7 },
  { title: '近15天', days: 15 },
  { title: '近30天', days: 30 },
  { title: '近3个月', days: 91 },
  { title: '近半年', days: 183 },
  { title: '近一年', days: 365 },
]

/** The days that a report can speak of: a year back at most. */
export function lastYear(to = new Date()) {
  return { from: new Date(to.getFullYear() - 1, to.getMonth(), to.getDate()), to }
}
