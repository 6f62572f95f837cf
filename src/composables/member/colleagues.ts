import { ref } from 'vue'
import type { Loose } from '@/records/loose'
import { useRequest } from '../request'

/** Somebody of the company, by his own id and by the one that he has as a user. */
export interface Colleague {
  id: Loose
  uid: Loose
  realName?: string
  deptName?: string
}

/** Those whose customers a list can be narrowed down to. */
export function useColleagues() {
  const { getRequest } = useRequest()
  const colleagues = ref<Colleague[]>([])
  async function load() {
    const query = { page: 1, limit: 100, mold: 1, identity: 1 }
    const reply = await getRequest<{ list?: Colleague[] } | null>('/manage/user/list', query)
    if (reply.ok) colleagues.value = reply.data?.list ?? []
  }
  return { colleagues, load }
}
