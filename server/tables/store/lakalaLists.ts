/*
 * Supplies areas, bank areas, trades and bank branches as nested codes and names. The areas are
 * converted once from the shared area tree, and bankAreas is a shallower copy of them. Trades are
 * numbered by their position, and branches are made up on request from an area and the bank table.
 */
import type { Area } from '@/records/area'
import type { CodedName } from '@/records/lakala'
import { areaTree } from '../areaTree'

/** The lists that an application at Lakala takes its codes from. */

const coded = ({ label, value, nodes }: Area): CodedName => ({
  code: value,
  name: label,
  children: nodes?.map(coded),
})
export const areas = areaTree.map(coded)

/** Its banks are listed for the whole of it. */
const WITHOUT_CITIES = '820000'
/**
 * Each city is rebuilt with its code and name alone, which drops the districts below it.
 */
export const bankAreas: CodedName[] = areas.map(({ code, name, children = [] }) => ({
  code,
  name,
  children:
    code === WITHOUT_CITIES ? [] : children.map((city) => ({ code: city.code, name: city.name })),
}))

export const categories: CodedName[] = Object.entries({
  一般类: ['百货商店', '便利店', '服装鞋帽', '食品零售', '家居用品'],
  餐饮类: ['餐馆', '快餐店', '茶馆', '面包糕点'],
  生活服务: ['美容美发', '洗衣店', '家政服务', '摄影'],
  批发类: ['包装材料批发', '食品批发', '日用品批发'],
  医疗健康: ['诊所', '药店', '健康管理'],
  教育培训: ['职业培训', '兴趣培训'],
}).map(([name, children], index) => {
  // The second group gets 2000 and its third child 2003, so reordering groups or children changes
  // their codes.
  const code = String((index + 1) * 1000)
  return {
    code,
    name,
    children: children.map((child, at) => ({ code: String(Number(code) + at + 1), name: child })),
  }
})

const banks = {
  102: '中国工商银行',
  103: '中国农业银行',
  104: '中国银行',
  105: '中国建设银行',
  301: '交通银行',
  308: '招商银行',
}

/** The branches in a city, or in a province without cities. */
export function branchesIn(code: string) {
  // Only the two upper levels are searched, so a district's code finds nothing and gives an empty
  // list.
  const place = [...areas, ...areas.flatMap(({ children }) => children ?? [])].find(
    (one) => one.code === code,
  )
  if (!place) return []
  const city = place.name.replace(/市$/, '')
  // A city 杭州市 with a district 西湖区 yields 杭州西湖区支行; without children only the main office remains.
  const districts = (place.children ?? []).map(({ name }) => `${city}${name}支行`)
  // Bank 308 in area 330100 numbers its main office 308330100001, and all its branches there share
  // the clearing number 308330100000.
  return Object.entries(banks).flatMap(([number, bank]) =>
    [`${city}分行营业部`, ...districts].map((branch, index) => ({
      branchBankNo: `${number}${code}${String(index + 1).padStart(3, '0')}`,
      branchBankName: `${bank}${branch}`,
      clearNo: `${number}${code}000`,
    })),
  )
}
