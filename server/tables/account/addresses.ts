/*
 * Keeps the delivery addresses of customers and turns one of them into the receiver's name, phone
 * and address text. That receiver is a new object, so it doesn't follow later changes to the
 * address row.
 */
import type { Address } from '@/records/address'
import { addressText } from '@/rules/delivery'
import { table } from '../../table'

/** What an order keeps of the address that it goes to. */
export const receiverAt = (address: Partial<Address> = {}) => ({
  name: address.name,
  phone: address.phone,
  address: addressText(address),
})

export interface OwnedAddress extends Address {
  uid: number
}

/**
 * With uid in its type, the table has to say ownerOf or stays; the id of the rows spares it a
 * onceBy.
 */
export const addresses = table<OwnedAddress>(
  'addresses',
  () => [
    {
      uid: 1001,
      id: 501,
      name: '林小满',
      phone: '13800000001',
      address: '浙江省 杭州市 西湖区 ',
      region: '浙江省,杭州市,西湖区',
      house: '文三路 90 号 6 幢 1203 室',
      isDefault: 1,
    },
    {
      uid: 1001,
      id: 502,
      name: '林建国',
      phone: '13900000009',
      address: '江苏省 苏州市 姑苏区 ',
      region: '江苏省,苏州市,姑苏区',
      house: '平江路 18 号',
      isDefault: 0,
    },
  ],
  { ownerOf: ({ uid }) => uid },
)
