import { computed, ref } from 'vue'
import { useAction } from '@/composables/action'
import { useRecord } from '@/composables/record'
import { useRequest } from '@/composables/request'
import type { Label } from '@/records/member'
import { same } from '@/rules/loose'

const BATCH = 10

export const labelFields = () => ({
  /** In the order in which they were chosen. */
  selectedTagList: [] as Label[],
  /** The name of a label that is being made. */
  customTagValue: '',
})

/** The labels that a store's people use for everybody: some of them at a time, with new ones of their own. */
export function useCommonLabels(data: ReturnType<typeof labelFields>) {
  const { postRequest } = useRequest()
  const common = useRecord<Label[]>('/api/v3/industry/label/list', undefined, {
    take: () => drawBatch(),
  })
  const isChosen = ({ id }: Label) => data.selectedTagList.some((label) => same(label.id, id))

  const batch = ref<Label[]>([])
  const offered = computed(() => batch.value.filter((label) => !isChosen(label)))
  const hasMore = computed(() => (common.value?.length ?? 0) > BATCH)

  function drawBatch(): void {
    const all = common.value ?? []
    batch.value = hasMore.value
      ? all
          .filter((label) => !isChosen(label))
          .map((label) => ({ label, order: Math.random() }))
          .toSorted((a, b) => a.order - b.order)
          .slice(0, BATCH)
          .map(({ label }) => label)
      : [...all]
  }

  let creating: Promise<void> | undefined
  function create(): void {
    const label = data.customTagValue.trim()
    if (!label) return
    data.customTagValue = ''
    const former = creating
    creating = (async () => {
      await former
      const reply = await postRequest<Label>('/api/v3/industry/label', { groupId: 0, label })
      if (!reply.ok) return void (data.customTagValue ||= label)
      common.value?.push(reply.data)
      batch.value.push(reply.data)
      data.selectedTagList.push(reply.data)
    })()
  }
  /** Answers whether all that was typed has become a label. */
  async function areCreated(): Promise<boolean> {
    create()
    await creating
    return !data.customTagValue
  }

  const { run: remove } = useAction(async ({ id }: Label) => {
    const reply = await postRequest('/api/v3/industry/label/delete', { id }, true)
    if (!reply.ok) return
    batch.value = batch.value.filter((label) => label.id !== id)
    common.value = common.value?.filter((label) => label.id !== id)
  })

  return { load: common.load, isChosen, offered, hasMore, drawBatch, create, areCreated, remove }
}
