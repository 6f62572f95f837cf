/*
 * Shows a merchant's application and turns an approved one into a working store. Approval marks
 * the application, builds the store from it and hands both store and owner on to be opened.
 * Opening adds the store, gets its contract signed for the platform, and then lets the owner act
 * for it.
 */
import type { EntryApplication } from '@/records/entry'
import { people } from '../../people'
import type { Platform } from '../../platform'
import { staff } from '../../tables/member/staff'
import { industries } from '../../tables/store/industries'
import type { KeptApplication } from '../../tables/store/occupations'
import { runOwn, workAlone } from '../member/work'
import { contractOn, signForPlatform, templateOf } from './signing'
import { fullAddress, stores, type KeptStore } from '../../tables/store/stores'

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
  const { uid, title = '', logo, phone, address, industryId } = application
  const id = platform.newId()
  // The application is changed in place. Its `merchantId` is the new store's own id, by which a
  // recruiter's share later finds what the store has sold.
  Object.assign(application, { state: 1, errMsg: undefined, merchantId: id })
  const store = {
    id,
    type: 1,
    title,
    isDefault: 0,
    isBusiness: 1,
    isGoods: 1,
    industryId,
    logo,
    phone,
    address: fullAddress(address?.areaDetail, address?.address),
    businessTime: '09:00-18:00',
  }
  openStore(platform, store, uid)
}

/** From now on customers see the store, and its owner acts for it. */
export function openStore(platform: Platform, store: KeptStore, uid: number): void {
  const { rows } = platform
  const { id, title = '' } = store
  rows(stores).push({ ...store, titleBrief: title, organizationType: 6 })
  // The platform has to sign now, since `sign` refuses the merchant while the first signature is
  // missing.
  signForPlatform(platform, contractOn(platform, templateOf('shrz'), { merchantId: id }))
  const person = rows(people).find((each) => each.id === uid)
  // Without a person of this uid the store and its contract stay, but nobody is put in charge.
  if (!person) return
  const known = rows(staff).find((each) => each.id === uid)
  // Whoever has no staff row yet is set up by `workAlone` and is done here; only known staff get
  // the store added to what they already have.
  if (!known) return workAlone(platform, person)
  person.listMerchant = [...(person.listMerchant ?? []), { id, title }]
  runOwn(known, id)
}
