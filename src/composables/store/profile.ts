import { showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import type { StoreProfile } from '@/records/storeProfile'
import { actingStore } from '@/utils/empowerment/stores'
import { useSubmission } from '../action'
import { useForm, type FormOptions } from '../form'
import { useRecord } from '../record'
import { useRequest } from '../request'

const path = '/manage/v3/morvane/merchant'

/** The profile of the store that the user acts for. */
export const useStoreProfile = (take?: (profile: StoreProfile) => void) =>
  useRecord<StoreProfile>(`${path}/info`, actingStore, { take })

interface ProfileForm<Values> extends FormOptions<Values> {
  /** What of the profile lies in the form. */
  valuesOf: (profile: StoreProfile) => Partial<Values>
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
  { valuesOf, problem, record, ...options }: ProfileForm<Values>,
) {
  const page = thisPage()
  const { postRequest } = useRequest()
  const { fill, catchUp } = useForm(values, options)
  const profile = useStoreProfile((known) => fill(valuesOf(known)))
  const { run: save, busy } = useSubmission(async () => {
    const missing = problem()
    if (missing) return showToast(missing)
    const now = await catchUp(profile.readAgain, valuesOf)
    if (!now) return false
    // What a colleague has added or taken out counts, too.
    const lacking = problem()
    if (lacking) return showToast(lacking)
    const reply = await postRequest(`${path}${part}`, { id: now.id, ...record() })
    if (!reply.ok) return false
    showToast('保存成功')
    page.after(600, page.back)
    return true
  })
  return { profile, save, busy }
}
