import type { Loose } from './loose'

/** Somebody for whom a customer books and orders: himself, his family, who takes a medicine. */
export interface Relative {
  id: number
  name: string
  tel?: string
  idCard?: string
  /** 1 male, 0 female. */
  sex?: Loose
  /** In whole years on the day it was saved; the birthday says it for any day. */
  age?: Loose
  birthday?: string
  /** What he is to the customer: "本人", "父母" … */
  label?: string
  isDefault?: Loose
}
