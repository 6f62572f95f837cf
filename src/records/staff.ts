import type { Loose } from './loose'

/** Somebody as a business of the tenant knows him. */
export interface BusinessUser {
  id: number
  /** 1: sees to the business as a whole. */
  superAdmin?: Loose
  /** 1 an ordinary member of a department, 2 its head. */
  identity?: Loose
  realName?: string
  nickName?: string
  deptName?: string
  /** The titles of his roles as one text. */
  roleName?: string
  roleList?: { name: string; roleCode?: string }[]
  avatar?: string
  companyName?: string
}

/** A store that he acts for; `authId` on who may act for all of them. */
export interface BusinessStore {
  authId?: Loose
  /** "" stands for all stores. */
  merchantId: Loose
  merchantTitle: string
}

/** Orders of a store that wait for it, by what they wait for. */
export interface OrderCensus {
  pickup?: Loose
  pending?: Loose
  sign?: Loose
  signed?: Loose
  /** Refunds asked for. */
  refundExamine?: Loose
  /** Added by the app. */
  total?: number
}

export interface BusinessMessage {
  id: number
  businessType: Loose
  /** Which page it leads to. */
  templateType: Loose
  brief: string
  time: string
  isRead: Loose
  /** JSON text: the `id` of what it speaks of. */
  extras?: string
}

export interface MenuGroup {
  menuName: string
  children?: { menuName: string; icon: string; url: string }[]
}
