import { emitAppEvent } from '@/kit/appEvents'
import { thisPage } from '@/kit/page'
import type { ProductInfo } from '@/rules/product/business'
import { useEditedPage } from '../editedPage'

/** The categories of the store have changed, or what stands in its lists of products. */
export const categoriesChanged = () => emitAppEvent('updataSort')
export const productsChanged = () => emitAppEvent('updataSortOnlyData')

/**
 * The product that lies in the form below this page. `put` writes a part of it, `hand` also goes back there.
 */
export function useProductForm() {
  const page = thisPage()
  const below = useEditedPage<{ productInfo: ProductInfo }>('businessProduct/addProduct/addProduct')
  // The form may take a fresh record meanwhile.
  const put = (part: Partial<ProductInfo>) => void (below && Object.assign(below.productInfo, part))
  return {
    info: below?.productInfo,
    put,
    hand(part: Partial<ProductInfo>): void {
      put(part)
      page.back()
    },
  }
}
