import { usePage } from '@/kit/page'
import type { User } from '@/records/user'
import { emptyProfile, profileNames, profileOf, profileOfOwner } from '@/rules/account/profile'
import { same } from '@/rules/loose'
import { keepUser, type Data } from '@/utils/request'
import { useRecordEditor } from '../editor'
import { useRequest } from '../request'

/** What the user says of himself, on a page where he changes it. */
export function useOwnProfile() {
  const { data } = usePage({ profile: emptyProfile() })
  const { postRequest } = useRequest()
  const valuesOf = (record: User) => ({ profile: profileOf(record) })
  const {
    record: user,
    begin,
    ready,
  } = useRecordEditor(data, {
    path: '/api/user/info',
    names: profileNames,
    valuesOf,
    taken: keepUser,
  })

  /** A phone was bound; an older account that has it has taken the place of the user's. */
  function bound(owner: User | undefined, mobile: string): void {
    const isAnother = owner && !same(owner.id, user.value?.id)
    const profile = isAnother ? profileOfOwner(owner, user.value, data.profile) : data.profile
    if (isAnother) begin(valuesOf(owner))
    data.profile = { ...profile, mobile }
  }

  async function save(sent: () => Data = () => data.profile): Promise<boolean> {
    if (!(await ready())) return false
    const reply = await postRequest('/api/user/save', sent(), '保存中')
    if (reply.ok) begin()
    return reply.ok
  }

  return { data, user, bound, save }
}
