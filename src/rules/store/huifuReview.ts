import type { HuifuRecord } from '@/records/huifu'
import type { Loose } from '@/records/loose'
import { same } from '../loose'

const isOneOf = (state: Loose | undefined, ...codes: string[]) =>
  codes.some((code) => same(state, code))
const because = (note: string, reason?: string) => (reason ? `${note},${reason}` : note)

/** What an application still waits for, or has failed at; nothing once it has passed. */
export function reviewNotes({ merchantResident, merchantSettlement }: HuifuRecord): string[] {
  const { settleStatus, picStatus, picAuditDesc, accountStatus, errorMsg } = merchantSettlement
  const { wxStat, wxMessage } = merchantResident
  const notes = [
    same(settleStatus, '0') && '商户信息审核中',
    same(settleStatus, '2') && because('商户信息审核失败', errorMsg),
    same(picStatus, 'W') && '图片需补充，请补充后重新审核',
    same(picStatus, 'R') && because('图片审核失败', picAuditDesc),
    same(picStatus, 'I') && '图片审核中',
    same(accountStatus, '0') && '结算账户审核中',
    same(accountStatus, '2') && because('结算账户审核失败', errorMsg),
    same(wxStat, 'F') && because('微信入驻审核失败', wxMessage),
    same(wxStat, 'I') && '微信入驻信息审核中',
  ].flatMap((note) => note || [])
  const hasPassed =
    same(settleStatus, '1') && same(picStatus, 'P') && same(accountStatus, '1') && same(wxStat, 'S')
  return notes.length || hasPassed ? notes : ['资料信息审核中']
}

export interface EntryRights {
  /** The merchant and his legal person. */
  merchant: boolean
  account: boolean
  pictures: boolean
  /** Region, trade and what payments are taken by. */
  resident: boolean
  submit: boolean
}

/** Of an application that was filed only what has failed can be changed. */
export function entryRights(record?: HuifuRecord): EntryRights {
  if (!record)
    return { merchant: true, account: true, pictures: true, resident: true, submit: true }
  const { settleStatus, picStatus, accountStatus } = record.merchantSettlement
  const { wxStat, alipayStat } = record.merchantResident
  const merchant = same(settleStatus, '2')
  const account = same(accountStatus, '2')
  const pictures = merchant || account || isOneOf(picStatus, 'W', 'R')
  const hasNoWechat = same(wxStat, 'F')
  return {
    merchant,
    account,
    pictures,
    resident: hasNoWechat || same(alipayStat, 'F'),
    submit: pictures || hasNoWechat,
  }
}
