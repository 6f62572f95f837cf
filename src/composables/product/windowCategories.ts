import type { WindowCategory } from '@/records/businessProduct'
import { getStorage } from '@/utils/request'
import { useRecord } from '../record'

/** How the acting store groups its goods for its customers. */
export const useWindowCategories = () =>
  useRecord<WindowCategory[]>('/manage/v3/merchant/product/category/list', () => ({
    page: 1,
    size: 1000,
    merchantId: getStorage('inMerchantId'),
  }))
