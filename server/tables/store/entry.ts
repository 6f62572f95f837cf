/*
 * Shows a merchant's application with the name of its industry, and carries out its approval.
 * `approve` ties application, store, contract and merchant together by one new id and changes the
 * kept rows in place. Each call draws a new id and adds another store, so an application is to be
 * approved once.
 */
import type { EntryApplication } from '@/records/entry'
import { people } from '../../people'
import type { Platform } from '../../platform'
import { roleCodes, staff } from '../member/staff'
import { industries } from './industries'
import type { KeptApplication } from './occupations'
import { contractOn, signForPlatform, templateOf } from './signing'
import { stores } from './stores'

/** The application as its merchant reads it. */
export const applicationRecord = ({
  uid,
  merchantId,
  ...application
}: KeptApplication): EntryApplication => ({
  ...application,
  industryName: industries
    .flatMap(({ children = [] }) => children)
    .find(({ id }) => id === application.industryId)?.name,
})

/** The merchant has joined: he gets a store and may act for it. */
export function approve(platform: Platform, application: KeptApplication): void {
  const { rows, newId } = platform
  const { uid, title = '', logo, phone, address, industryId, fullName } = application
  const id = newId()
  // Clears the message of an earlier refusal as well.
  Object.assign(application, { state: 1, errMsg: undefined, merchantId: id })
  // The region loses its dashes and the street follows it; a missing part adds nothing.
  rows(stores).push({
    id,
    type: 1,
    title,
    titleBrief: title,
    organizationType: 6,
    isDefault: 0,
    isBusiness: 1,
    isGoods: 1,
    industryId,
    logo,
    phone,
    address: `${address?.areaDetail?.replaceAll('-', '') ?? ''}${address?.address ?? ''}`,
    businessTime: '09:00-18:00',
  })
  signForPlatform(platform, contractOn(platform, templateOf('shrz'), { merchantId: id }))
  const person = rows(people).find((each) => each.id === uid)
  // Without a person the store and its contract remain, but nobody is enrolled to act for it.
  if (!person) return
  person.isStaff = true
  person.listMerchant = [...(person.listMerchant ?? []), { id, title }]
  // Whoever is on the staff already keeps his row and role; the new store has just been added to
  // his `listMerchant`.
  if (rows(staff).some((each) => each.id === uid)) return
  rows(staff).push({
    id: uid,
    superAdmin: 0,
    identity: 2,
    realName: person.realName,
    nickName: person.nickName,
    companyName: fullName || title,
    roleName: '店长',
    roleList: [{ name: '店长', roleCode: roleCodes.店长 }],
    permissions: ['merchant:page', 'app.btn.shop.wx'],
  })
}
