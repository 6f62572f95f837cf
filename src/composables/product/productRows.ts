import { showModal, showToast } from '@/kit/dialogs'
import type { ProductRow } from '@/records/businessProduct'
import type { PagedList } from '../pagedList'
import { useRequest } from '../request'

/** Moves products of a list into the recycle bin. */
export function useProductDeletion(list: PagedList<ProductRow>) {
  const { postRequest } = useRequest()
  return async (row: ProductRow): Promise<void> => {
    // The way out stands where a confirmation is expected, so that nobody deletes in passing.
    const { cancel } = await showModal({
      title: '删除该商品',
      content: '删除该商品后可在回收站恢复，确认要删除吗?',
      cancelText: '确认删除',
      confirmText: '再考虑下',
    })
    if (!cancel) return
    const { ok } = await postRequest('/manage/v3/product/delete', { ids: [row.id] }, true)
    if (!ok) return void list.reload()
    list.takeOut(row)
    showToast('删除成功')
  }
}
