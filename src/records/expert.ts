import type { Loose } from './loose'

/** Somebody of a store whom customers consult. */
export interface Expert {
  id: number
  name: string
  headUrl?: string
  departmentName?: string
  /** Tags joined by ",". */
  label?: string
  /** Rich text: what he treats, and who he is. */
  projects?: string
  brief?: string
  realName?: string
  /** The picture of the code by which he is added as a contact, and his number there. */
  wechatQrcode?: string
  wechatNumber?: string
}

/** The doctor who is assigned to a customer. */
export interface Doctor {
  id: number
  /** His id among the tenant's staff. */
  sysUid: Loose
  username: string
  headUrl?: string
  label?: string
}

/** The member of the staff who advises a customer. */
export interface Advisor {
  id: number
  realName: string
  headUrl?: string
  mobile?: string
  label?: string
  /** His store. */
  merchantTitle?: string
  userExtend?: { label?: string }
}

/** Somebody of a merchant's staff whom customers consult. */
export interface StaffExpert {
  id: number
  realName: string
  headUrl?: string
  departmentName?: string
  userExtend?: Pick<Expert, 'label' | 'projects'>
}

/** Somebody of the staff as his customers reach him. */
export interface StaffContact extends Omit<StaffExpert, 'userExtend'> {
  /** In place of his portrait. */
  uHeadUrl?: string
  userExtend?: Pick<Expert, 'label' | 'projects' | 'brief'>
  /** His stores joined by ",". */
  merchantTitle?: string
  wechatQrcode?: string
  mobile?: string
  /** His id as a customer. */
  uid?: Loose
}
