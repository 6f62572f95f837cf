import type { Loose } from './loose'

/** Who supplies goods to the mall. */
export interface Supplier {
  id: number
  name: string
  logo?: string
  businessScope?: string
  /** 1 a company, else a person. */
  haveLicenseNo?: Loose
  number?: string
  areaAdd?: string
}
