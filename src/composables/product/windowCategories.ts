import type { WindowCategory } from '@/records/businessProduct'
import { same } from '@/rules/loose'
import { actingStore } from '@/utils/empowerment/stores'
import { useRecord } from '../record'

/** How the acting store groups its goods for its customers. */
export const useWindowCategories = () =>
  useRecord<WindowCategory[]>('/manage/v3/merchant/product/category/list', () => ({
    page: 1,
    size: 1000,
    ...actingStore(),
  }))

/** One of them, as a form that changes it reads it again before it is sent. */
export function useWindowCategory(id: string) {
  const categories = useWindowCategories()
  const find = (all?: WindowCategory[] | null) => all?.find((each) => same(each.id, id)) ?? null
  return {
    categories,
    load: async () => find(await categories.load()),
    async readAgain() {
      const reply = await categories.readAgain()
      return reply.ok ? { ...reply, data: find(reply.data) } : reply
    },
  }
}
