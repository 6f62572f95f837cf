import { emitAppEvent } from '@/kit/appEvents'
import { showToast } from '@/kit/dialogs'
import { onShow, thisPage } from '@/kit/page'
import type { MaterialDetail } from '@/records/material'
import { isOn } from '@/rules/loose'
import { getRequest, postRequest as send, type Data, sayWhy } from '@/utils/request'
import { useAction, useSubmission } from '../action'
import { orShortFirst, usePagedList } from '../pagedList'
import { useRequest } from '../request'

/**
 * The library's pieces of one kind: whenever the list is seen again, it has what was written since.
 * Some can be put on top and deleted from here.
 */
export function usePieces(rootCode: string) {
  const { postRequest, toggle } = useRequest()
  const list = usePagedList<MaterialDetail>('/api/v3/material/library', () => ({ rootCode }), {
    isFull: orShortFirst,
  })
  onShow(() => void list.reload())

  const { run: putOnTop } = useAction(async (piece: MaterialDetail) => {
    const isOnTop = isOn(piece.isTopping)
    const now = await pieceAgain(piece)()
    if (!now.ok) return void sayWhy(now)
    // A colleague may have done it already: once more would take it back.
    const isDone = isOn(now.data?.isTopping) !== isOnTop
    const sent = { code: piece.code }
    if (!isDone && !(await toggle('/api/v3/material/topping', sent, isOnTop, true)).ok) return
    showToast(isOnTop ? '取消置顶成功' : '置顶成功')
    await list.reload()
  })

  const { run: remove } = useAction(async ({ code }: MaterialDetail) => {
    const reply = await postRequest('/api/v3/material/delete', { code }, true)
    if (!reply.ok) return
    showToast('删除成功')
    // The list may have come anew meanwhile.
    const row = list.rows.find((each) => each.code === code)
    if (row) list.takeOut(row)
  })

  return { list, putOnTop, remove }
}

/** Reads a piece again, for the form that changes it. */
export const pieceAgain =
  ({ code }: MaterialDetail) =>
  () =>
    getRequest<MaterialDetail | null>('/api/v3/material/library/detail', { code })

interface Publishing {
  /** Says that it was saved. */
  notice?: string
  saved?: () => void
}

/**
 * Puts what somebody has written into the library, once however often he taps, and closes the page.
 * `piece` answers nothing when something is missing, and has said so.
 */
export function usePublishing(
  piece: () => Data | false | Promise<Data | false>,
  { notice = '发布成功', saved }: Publishing = {},
) {
  const page = thisPage()
  return useSubmission(async () => {
    const written = await piece()
    if (!written) return false
    // The library hears of it also when the writer has gone on meanwhile.
    const reply = await send('/api/v3/material/save', written)
    if (!reply.ok) return false
    showToast(notice)
    saved?.()
    emitAppEvent('refreshListEvent')
    page.after(1000, page.back)
    return true
  })
}
