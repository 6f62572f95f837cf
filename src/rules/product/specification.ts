import type { BusinessSku, SentSku, SpecValue } from '@/records/businessProduct'
import type { Loose } from '@/records/loose'
import { readJson, same } from '../loose'

/** Kinds of specifications and their values become one SKU for every combination. */
export interface SpecType {
  name: string
  id: Loose
  /** Takes part in the combinations. */
  isSelected: boolean
  values: SpecValue[]
}

const DEFAULT = 'DEFAULT_SKU'

const blank = (properties: string, name: string): BusinessSku => ({
  name,
  stock: '',
  salePrice: '',
  costPrice: '',
  marketPrice: '',
  properties,
  skuPic: '',
  state: 1,
  isDefault: 1,
})

/** What of a SKU is typed, as its keeper knows it. */
export const skuColumns = {
  stock: '库存',
  salePrice: '销售价',
  costPrice: '成本价',
  marketPrice: '划线价',
}

/** What tells SKUs apart: those that are new have no id yet. */
export const skuKey = ({ properties }: { properties?: unknown }): string =>
  valuesOf({ properties: String(properties) })
    .map(({ name, value }) => `${name} ${value}`)
    .toSorted()
    .join('|') || DEFAULT

/** The only SKU of a product without specifications. */
export const plainSku = (): BusinessSku => blank(DEFAULT, '默认规格')

export function valuesOf({ properties }: Pick<BusinessSku, 'properties'>): SpecValue[] {
  const values = readJson<SpecValue[]>(properties, [])
  return Array.isArray(values) ? values : []
}

const nameOf = (values: SpecValue[]) => values.map(({ value }) => value).join('|')
export const skuName = (sku: Pick<BusinessSku, 'properties'>): string => nameOf(valuesOf(sku))
export const skuLabel = (sku: Pick<BusinessSku, 'properties'>): string => skuName(sku) || '默认规格'

/** The kinds that a product's SKUs are made of, in the order in which they turn up. */
export function typesOf(rows: BusinessSku[]): SpecType[] {
  const types: SpecType[] = []
  for (const value of rows.flatMap(valuesOf)) {
    const known = types.find(({ name }) => name === value.name)
    if (!known) types.push({ name: value.name, id: value.id, isSelected: true, values: [value] })
    else if (!known.values.some((each) => each.value === value.value)) known.values.push(value)
  }
  return types
}

/** One row for every combination; a row that was there before stays as it was. */
export function combined(types: SpecType[], rows: BusinessSku[]): BusinessSku[] {
  const lists = types
    .filter(({ isSelected, values }) => isSelected && values.length)
    .map(({ values }) => values)
  if (!lists.length) return []
  const combinations = lists.reduce<SpecValue[][]>(
    (all, values) => all.flatMap((chosen) => values.map((value) => [...chosen, value])),
    [[]],
  )
  return combinations.map((values) => {
    const name = nameOf(values)
    const kept = rows.find((row) => valuesOf(row).length && skuName(row) === name)
    return kept ? { ...kept, name } : blank(JSON.stringify(values), name)
  })
}

type Specified = Pick<BusinessSku, 'id' | 'properties'>

const isSameSku = (one: Specified, other: Specified): boolean => {
  const [mine, theirs] = [valuesOf(one), valuesOf(other)]
  if (!mine.length || !theirs.length) return one.properties === other.properties
  const isThere = ({ name, value }: SpecValue) =>
    mine.some((each) => each.name === name && each.value === value)
  return mine.length === theirs.length && theirs.every(isThere)
}

/** SKUs that were made anew of known values are the known ones: carts and orders still find them. */
export const withKnownIds = <T extends Specified>(rows: T[], known: Specified[]): T[] =>
  rows.map((row) => {
    const id = known.findLast((each) => isSameSku(row, each))?.id ?? row.id
    return id === undefined ? row : { ...row, id }
  })

/** SKUs as they are sent: what was sold since they were loaded must not come back into stock. */
export const withTypedStock = (rows: BusinessSku[], known: BusinessSku[]): SentSku[] =>
  rows.map(({ stock, ...row }) => {
    const isUntouched = known.some((each) => same(each.id, row.id) && same(each.stock, stock))
    return isUntouched ? row : { ...row, stock }
  })

const isAmount = (value: Loose) => /^\d+(\.\d+)?$/.test(String(value).trim())
const isCount = (value: Loose) => /^\d+$/.test(String(value).trim())

const checks = [
  ['salePrice', isAmount, '销售价不能为空'],
  ['costPrice', isAmount, '成本价不能为空'],
  ['marketPrice', isAmount, '划线价不能为空'],
  ['stock', isCount, '库存不能为空'],
] as const

/** What a SKU lacks to be sold. */
export const skuProblem = (sku: BusinessSku): string | undefined =>
  checks.find(([field, isGood]) => !isGood(sku[field] ?? ''))?.[2]
