import { showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import type { StoreProfile } from '@/records/storeProfile'
import { actingStore } from '@/utils/empowerment/stores'
import { useSubmission } from '../action'
import { useRecordEditor, type EditorOptions } from '../editor'
import { useRecord } from '../record'
import { useRequest } from '../request'

const path = '/manage/v3/morvane/merchant'

/** The profile of the store that the user acts for. */
export const useStoreProfile = (take?: (profile: StoreProfile) => void) =>
  useRecord<StoreProfile>(`${path}/info`, actingStore, { take })

interface ProfileForm<Values> extends EditorOptions<StoreProfile, Values> {
  /** What is still missing, or too much. */
  problem: () => string | undefined
  record: () => Partial<StoreProfile>
}

/**
 * The form of one part of it, which lies in these fields of the page's data. Once it is saved the user is
 * back where he came from.
 */
export function useProfileForm<Values extends object>(
  part: '' | '/album' | '/brief' | '/deliver',
  values: Values,
  { problem, record, ...options }: ProfileForm<Values>,
) {
  const page = thisPage()
  const { postRequest } = useRequest()
  const { record: profile, ready } = useRecordEditor(values, {
    path: `${path}/info`,
    query: actingStore,
    ...options,
  })
  const { run: save, busy } = useSubmission(async () => {
    const now = await ready(problem)
    if (!now) return false
    const reply = await postRequest(`${path}${part}`, { id: now.id, ...record() })
    if (!reply.ok) return false
    showToast('保存成功')
    page.after(600, page.back)
    return true
  })
  return { profile, save, busy }
}
