/*
 * Searches users by the phone typed into a member's form and ties one of them to the member
 * through `data.user`. Typing fills `found`, picking one binds him and empties the list, and
 * `bindTyped` does both in one go before saving.
 */
import { ref } from 'vue'
import { useLatest } from '@/composables/latest'
import { useRequest } from '@/composables/request'
import type { Loose } from '@/records/loose'
import { isMobile } from '@/rules/person'

interface Found {
  id: Loose
  value: string
}

export type FrontUser = ReturnType<typeof useFrontUser>

/** The front user whom a member signs in as, found by his phone. */
export function useFrontUser(data: { user: { id: Loose; name: string }; userMobile: string }) {
  const { getRequest } = useRequest()
  const ask = useLatest((search: string) =>
    getRequest<Found[] | null>('/manage/user/search', { search }),
  )
  const found = ref<Found[]>([])
  const isUnknown = ref(false)

  async function search(text: string): Promise<void> {
    data.userMobile = text
    const reply = text ? await ask(text) : undefined
    // The text may have changed during the request; an answer to the older one must not replace
    // the list.
    if (text !== data.userMobile) return
    found.value = (reply?.ok && reply.data) || []
    // A failed request or an empty text doesn't count as unknown, only a good answer without a
    // match.
    isUnknown.value = !!reply?.ok && !found.value.length
  }
  function bind({ id, value }: Found): void {
    data.user = { id, name: value }
    found.value = []
  }
  const unbind = () => Object.assign(data, { user: { id: '', name: '' }, userMobile: '' })

  /** Before saving: he may have signed in since his number was typed. */
  async function bindTyped(): Promise<void> {
    // A user who is bound already is kept, and a half-typed number isn't searched.
    if (data.user.id || !isMobile(data.userMobile)) return
    await search(data.userMobile)
    const [person] = found.value
    if (person) bind(person)
  }

  return { found, isUnknown, search, bind, unbind, bindTyped }
}
