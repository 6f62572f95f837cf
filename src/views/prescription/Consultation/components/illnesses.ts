/*
 * Merges the illnesses on offer with those typed by the patient into one list, and tracks the
 * chosen ones by name. `toggle` and `addTyped` change only the shared `data`; the list and the
 * diagnosis are computed from it.
 */
import { computed } from 'vue'
import { useConfig } from '@/app/config'
import { showToast } from '@/kit/dialogs'
import type { DiseaseTag, PrescriptionDrug } from '@/records/prescription'
import { diseasesOffered, eachOnce, MOST_DISEASES, tag } from '@/rules/prescription/consultation'
import { getStorage, setStorage } from '@/utils/request'

export const illnessFields = () => ({
  /** Names of the chosen illnesses. */
  chosen: [] as string[],
  formerlyTyped: getStorage<DiseaseTag[] | ''>('diagnosis') || [],
  typed: [] as DiseaseTag[],
  isTyping: false,
})

interface Sources {
  drugs: () => PrescriptionDrug[]
  /** What the prescription partner knows. */
  partner: () => DiseaseTag[]
}

/** The illnesses that a patient chooses from, and those that he has typed himself. */
export function useIllnesses(data: ReturnType<typeof illnessFields>, { drugs, partner }: Sources) {
  const { config } = useConfig()

  const diseases = computed(() =>
    eachOnce([
      ...diseasesOffered({
        kind: config.value.prescription_disease,
        drugs: drugs(),
        partner: partner(),
        typed: data.formerlyTyped,
      }),
      ...data.typed,
    ]).map((disease) => ({ ...disease, active: data.chosen.includes(disease.name) })),
  )
  const diagnosis = computed(() => diseases.value.filter(({ active }) => active))

  function toggle({ name, active }: DiseaseTag): void {
    // `active` comes from the computed list, so an entry must be passed as it stands there now.
    // Removing is possible even at the limit.
    if (active) data.chosen = data.chosen.filter((other) => other !== name)
    else if (data.chosen.length >= MOST_DISEASES) showToast('选择不能超过两个')
    else data.chosen.push(name)
  }

  function addTyped(name: string) {
    if (!name) return showToast('请输入病症')
    // Compares with the whole list, not just with what was typed.
    if (diseases.value.some((disease) => disease.name === name))
      return showToast('该病症已存在，请选择')
    data.typed.push(tag(name))
    // Stored together with the earlier ones, since this replaces the stored value.
    setStorage('diagnosis', eachOnce([...data.formerlyTyped, ...data.typed]))
    // At the limit the new illness is still listed and stored, just not chosen.
    if (data.chosen.length < MOST_DISEASES) data.chosen.push(name)
    data.isTyping = false
  }

  return { diseases, diagnosis, toggle, addTyped }
}
