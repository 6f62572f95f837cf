import type { Loose } from '@/records/loose'
import type { DiseaseTag, PrescriptionDrug } from '@/records/prescription'
import { same } from '../loose'

/** What the form before a consultation offers and takes. */

export const MOST_DISEASES = 2

export const tag = (name: string, id: Loose = ''): DiseaseTag => ({ name, id, active: false })

interface Sources {
  /** The tenant's choice: 1 the drugs' own illnesses before the partner's, 2 without the partner's. */
  kind: Loose | undefined
  drugs: PrescriptionDrug[]
  partner: Pick<DiseaseTag, 'name' | 'id'>[]
  /** Typed by the user on former visits. */
  typed: DiseaseTag[]
}

/** Each illness once, where it stands first. */
export const eachOnce = (tags: DiseaseTag[]): DiseaseTag[] =>
  tags.filter(({ name }, place) => tags.findIndex((other) => other.name === name) === place)

export function diseasesOffered({ kind, drugs, partner, typed }: Sources): DiseaseTag[] {
  const labels = drugs.map(({ label }) =>
    (label ?? '')
      .split(',')
      .filter(Boolean)
      .map((name) => tag(name)),
  )
  if (same(kind, 2)) return labels.flat().length ? eachOnce([...typed, ...labels.flat()]) : []
  const known = [...partner.map(({ name, id }) => tag(name, id)), ...typed]
  return eachOnce(same(kind, 1) ? [...labels.toReversed().flat(), ...known] : known)
}

const STRANGE = /[ `@~!#$^&*()=|{}':;,[\].<>/?《》！￥…（）—【】‘；：”“。，、？]/

/** Why no prescription can be written for this drug; nothing when one can. */
export function drugProblem({ drugName, number, unit, spec }: PrescriptionDrug) {
  const name = drugName ?? ''
  if (!(Number(number) >= 1) || !name) return `${name}药品信息不完整，暂不支持开方`
  if (STRANGE.test(name)) return `${name.trim()}药品名称不符合规范，暂不支持开方`
  if (!unit) return `${name}药品单位信息不完整，暂不支持开方`
  if (!/[\u4e00-\u9fff]$/.test(unit)) return `${name}药品单位信息不符合规范，暂不支持开方`
  return spec ? undefined : `${name}药品规格信息不完整，暂不支持开方`
}
