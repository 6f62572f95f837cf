import type { Area } from '@/records/area'
import { getAreaList } from './areaList'

/** An address that begins with a known region: its areas from the province down, and what follows. */
export interface RegionOfAddress {
  areas: Pick<Area, 'label' | 'value'>[]
  rest: string
}

/** Finds province, city and district at the beginning of an address; a missing province is found by its city. */
export async function regionOf(address: string): Promise<RegionOfAddress> {
  const found = (await getAreaList()).flatMap((province) => {
    const afterProvince = without(address, province.label)
    return (province.nodes ?? []).flatMap((city) => {
      const rest = without(afterProvince ?? address, city.label)
      if (rest === undefined) return []
      const district = city.nodes?.find(({ label }) => rest.startsWith(label))
      const areas = [province, city, ...(district ? [district] : [])]
      return [{ areas, rest: district ? without(rest, district.label)! : rest }]
    })
  })
  return found[0] ?? { areas: [], rest: address }
}

const without = (text: string, beginning: string) =>
  text.startsWith(beginning) ? text.slice(beginning.length) : undefined
