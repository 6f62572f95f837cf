import { emitAppEvent } from '@/kit/appEvents'
import { thisPage } from '@/kit/page'
import type { ProductInfo } from '@/rules/product/business'
import { useEditedPage } from '../editedPage'

/** The categories of the store have changed, or what stands in its lists of products. */
export const categoriesChanged = () => emitAppEvent('updataSort')
export const productsChanged = () => emitAppEvent('updataSortOnlyData')

/** The product that lies in the form below this page. `hand` writes a part of it and goes back there. */
export function useProductForm() {
  const page = thisPage()
  const below = useEditedPage<{ productInfo: ProductInfo }>('businessProduct/addProduct/addProduct')
  return {
    info: below?.productInfo,
    hand(part: Partial<ProductInfo>): void {
      if (below) Object.assign(below.productInfo, part)
      page.back()
    },
  }
}
