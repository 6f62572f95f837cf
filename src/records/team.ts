import type { Loose } from './loose'

/** Somebody who works for the company, as its contacts name him. */
export interface Colleague {
  /** His own as a member of the company, not as a user. */
  id: number
  headUrl?: string
  realName?: string
  nickName?: string
  mobile?: string
  superAdmin?: Loose
  identity?: Loose
  merchantTitle?: string
}

/** A role that colleagues can have. */
export interface TeamRole {
  id: Loose
  name: string
  remark?: string
  /** It is ticked. */
  isChcek?: boolean
}

export interface Department {
  id: Loose
  name: string
  children?: { id: Loose; name: string }[] | null
}
