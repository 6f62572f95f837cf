import { reactive, ref, type Ref } from 'vue'
import type { Data } from '@/utils/request'
import { useRequest } from './request'

/**
 * The record that a page is about. When it is asked for again, the former one stays until the latest
 * answer; only without any has the page nothing to show.
 */
export function useRecord<T extends object>(path: string, query: () => Data) {
  const { getRequest } = useRequest()
  const value = ref() as Ref<T | undefined>
  const hasFailed = ref(false)
  let turn = 0

  /** Answers the record, or nothing when it could not be had. */
  async function load(): Promise<T | undefined> {
    const mine = ++turn
    const reply = await getRequest<T>(path, query(), !value.value)
    if (mine !== turn) return undefined
    hasFailed.value = !reply.ok && !value.value
    if (!reply.ok) return undefined
    value.value = reply.data
    return reply.data
  }
  return reactive({ value, hasFailed, load })
}
