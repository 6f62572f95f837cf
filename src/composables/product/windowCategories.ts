import type { WindowCategory } from '@/records/businessProduct'
import { actingStore } from '@/utils/empowerment/stores'
import { useRecord } from '../record'

/** How the acting store groups its goods for its customers. */
export const useWindowCategories = () =>
  useRecord<WindowCategory[]>('/manage/v3/merchant/product/category/list', () => ({
    page: 1,
    size: 1000,
    ...actingStore(),
  }))
