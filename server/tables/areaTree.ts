import { areaList } from '@vant/area-data'
import type { Area } from '@/records/area'

/** Codes nest by their digits: 33 0000 holds 3301 00, which holds 330106. */
const within = (list: Record<string, string>, prefix: string): Area[] =>
  Object.entries(list)
    .filter(([code]) => code.startsWith(prefix))
    .map(([value, label]) => ({ label, value }))

/** Provinces with their cities, these with their districts. */
export const areaTree: Area[] = within(areaList.province_list, '').map((province) => ({
  ...province,
  nodes: within(areaList.city_list, province.value.slice(0, 2)).map((city) => ({
    ...city,
    nodes: within(areaList.county_list, city.value.slice(0, 4)),
  })),
}))
