import type { Loose } from './loose'

/** The company that a customer buys for. */
export interface Company {
  id?: Loose
  /** Its full name as the licence has it. */
  title: string
  licenseNumber: string
  /** Pictures of the business, drug and food licences. */
  license: string
  drugLicense?: string
  foodLicense?: string
  enterpriseType: Loose
  /** JSON text: province, city and district as { name, id }. */
  areaCode: string
  address: string
  /** The person in charge. */
  nickName: string
  phone: string
  /** 1 under review, 2 certified. */
  status?: Loose
  /** Special certificates, by their kind. */
  storageList?: Certificate[] | null
}

export interface Certificate {
  imgType: string
  imgUri: string
}
