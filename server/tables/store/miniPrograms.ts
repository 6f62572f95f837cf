import { table } from '../../table'

/** Requests for a program of the business's own on the messaging platform. */
export const miniPrograms = table<{
  id: number
  uid: number
  name: string
  codeType: string
  code: string
  legalPersonaWechat: string
  legalPersonaName: string
  componentPhone: string
  /** 1 waits for the legal person, 2 open, 3 refused. */
  status: number | ''
  errMsg: string
  /** What it is called and looks like, and what it is for. */
  info?: Record<string, string>
  categoryList?: unknown[]
}>('miniPrograms', () => [], { stays: true })
