import { showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import type { StoreProfile } from '@/records/storeProfile'
import { actingStore } from '@/utils/empowerment/stores'
import { useSubmission } from '../action'
import { useRecord } from '../record'
import { useRequest } from '../request'

const path = '/manage/v3/morvane/merchant'

/** The profile of the store that the user acts for. */
export const useStoreProfile = (take?: (profile: StoreProfile) => void) =>
  useRecord<StoreProfile>(`${path}/info`, actingStore, { take })

/**
 * The form of one part of it: `fill` takes what is stored, `collect` answers what is to be saved, or what
 * is still missing. Once it is saved the user is back where he came from.
 */
export function useProfileForm(
  part: '' | '/album' | '/brief' | '/deliver',
  fill: (profile: StoreProfile) => void,
  collect: (profile: StoreProfile) => Partial<StoreProfile> | string,
) {
  const page = thisPage()
  const { postRequest } = useRequest()
  const profile = useStoreProfile(fill)
  const { run: save, busy } = useSubmission(async () => {
    if (!profile.value) return false
    const record = collect(profile.value)
    if (typeof record === 'string') return showToast(record)
    const reply = await postRequest(`${path}${part}`, { id: profile.value.id, ...record })
    if (!reply.ok) return false
    showToast('保存成功')
    page.after(600, page.back)
    return true
  })
  return { profile, save, busy }
}
