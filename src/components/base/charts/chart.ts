import type { Loose } from '@/records/loose'

/** What a chart shows: a name for each place on its axis, and values in the same order. */
export interface ChartData {
  categories: Loose[]
  series: ChartSeries[]
}
export interface ChartSeries {
  name: string
  data: (Loose | null | undefined)[]
}

/** A chart as it is drawn, whatever its answer lacks. */
export function wholeChart(data?: Partial<ChartData> | null): ChartData {
  const { categories = [], series = [] } = data ?? {}
  return { categories, series: series.map((row) => ({ ...row, data: row.data ?? [] })) }
}

export const chartColours = ['var(--main)', '#ffa31a', '#30c170', '#f3564f', '#8a63f0', '#35b8c9']

/** The colours in turn, from the first again after the last. */
export const colourOf = (index: number, colours: string[] = chartColours): string =>
  colours[index % colours.length]!

/** A value as a number; nothing where the server gave none. */
export function amountOf(value: Loose | null | undefined): number | undefined {
  const amount = value === '' || value == null ? NaN : Number(value)
  return Number.isFinite(amount) ? amount : undefined
}

/** Round marks for an axis that begins at 0 and reaches over all values; whole ones where these are whole. */
export function marksFor(values: number[]): number[] {
  const [low, high] = [Math.min(0, ...values), Math.max(0, ...values)]
  const least = values.every(Number.isInteger) ? 1 : 0.01
  const rough = Math.max((high - low) / 4, least)
  const power = 10 ** Math.floor(Math.log10(rough))
  const step = [1, 2, 5, 10].find((size) => size * power >= rough * 0.999)! * power
  const first = Math.floor(low / step)
  const last = Math.max(Math.ceil(high / step), first + 4)
  // Steps below 1 would otherwise end in 0.30000000000000004.
  return Array.from({ length: last - first + 1 }, (_, index) =>
    Number(((first + index) * step).toPrecision(12)),
  )
}

const short = new Intl.NumberFormat('zh-CN', { notation: 'compact', maximumFractionDigits: 2 })
export const markText = (mark: number): string => short.format(mark)
