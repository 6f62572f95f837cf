import { areaList } from '@vant/area-data'

export interface AreaNode {
  label: string
  value: string
  nodes?: AreaNode[]
}

/** Codes nest by their digits: 33 0000 holds 3301 00, which holds 330106. */
const within = (list: Record<string, string>, prefix: string): AreaNode[] =>
  Object.entries(list)
    .filter(([code]) => code.startsWith(prefix))
    .map(([value, label]) => ({ label, value }))

/** Provinces with their cities, these with their districts. */
export const areaTree: AreaNode[] = within(areaList.province_list, '').map((province) => ({
  ...province,
  nodes: within(areaList.city_list, province.value.slice(0, 2)).map((city) => ({
    ...city,
    nodes: within(areaList.county_list, city.value.slice(0, 4)),
  })),
}))
