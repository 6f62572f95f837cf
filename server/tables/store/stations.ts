import type { StationAccount } from '@/records/station'
import { same } from '@/rules/loose'
import { oneOf, readFields, text } from '../../fields'
import type { Call } from '../../platform'
import { refuse, table } from '../../table'
import type { KeptStore } from './stores'

/** Somebody's own station: customers see it as a store once it has passed. */
export interface Station {
  id: number
  uid: number
  /** The store as it will be; nothing once it is open. */
  planned?: KeptStore
  account?: StationAccount
  /** 0 under review, 1 passed, 2 refused. */
  state: number
  errMsg?: string
}

export const stations = table<Station>('stations', () => [], { stays: true })

export const ownStation = ({ rows, visitor }: Call): Station | undefined =>
  rows(stations).find(({ uid }) => uid === visitor?.id)

/** Who stands behind the caller's station, as he has filed it. */
export function stationAccount(call: Call) {
  const { account, state, errMsg } = ownStation(call) ?? {}
  return account ? { ...account, channelList: [{ state, errMsg }] } : null
}

const accountFields = {
  name: text('商户不能为空'),
  fileJson: text('请上传身份证照片', 2000),
  haveLicenseNo: oneOf([1, 2], '请选择是否有营业执照'),
  provCode: text('请选择所在地区'),
  areaCode: text('请选择所在地区'),
  merchantName: text('商户不能为空'),
  legalPerson: text(),
  socialCreditCode: text(),
  socialCreditCodeExpires: text(),
  businessScope: text('', 2000),
  address: text('详细地址不能为空'),
  legalCertName: text('姓名不能为空'),
  legalCertId: text('身份证号不能为空'),
  legalCertIdExpires: text('身份证有效期不能为空'),
  bankUrl: text('请上传银行卡'),
  bankAcctType: oneOf([1, 2], '请选择账户类型'),
  bankCode: text('请选择开户银行'),
  cardName: text('请输入户主名称'),
  cardNo: text('请输入银行卡号'),
  legalMp: text('请输入银行绑定手机号'),
}
export function fileStationAccount(call: Call): void {
  const station = ownStation(call)
  if (!station || !same(station.id, call.data.bindId)) return refuse('该驿站不存在')
  const id = station.account?.id ?? call.newId()
  const account = { id, ...readFields(call, accountFields) }
  Object.assign(station, { account, state: 0, errMsg: undefined })
}
