import type { Loose } from './loose'

/** A contract of two sides, as the one that asks for it reads it. */
export interface Contract {
  /** Goes back with a signature. */
  code: string
  /** 0 nobody has signed, 1 the first side has, 2 both have. */
  toType: Loose
  /** Address of its document. */
  uri?: string
  template?: { id: Loose }
  templateId?: Loose
}

export interface Signer {
  name: string
  idNumber: string
}

/** The proof of who stands behind a user or a store. */
export interface Certification {
  id?: Loose
  /** 1 a person, 2 a company. */
  type?: Loose
  /** Of the person or the company. */
  title?: string
  /** 1 under review, 2 passed, 3 refused. */
  state?: Loose
  /** Why it was refused. */
  failedMsg?: string
  company?: {
    id?: Loose
    title?: string
    /** How long the licence is good: two days. */
    start?: string
    end?: string
    business?: string
    /** Picture of the business licence, and its number. */
    license?: string
    creditCode?: string
    address?: { address?: string }
    contacts?: string
    contactNumber?: string
  }
  /** The person who was certified, and whom a store lets sign for it. */
  user?: Signer & {
    id?: Loose
    /** Photos of the two sides of the identity card, and how long it is good. */
    frontUri?: string
    backUri?: string
    start?: string
    end?: string
  }
  authorize?: Signer
}
