import { table } from '../../table'

/** Where stores take goods back; one that has set nothing is asked by its customers. */
export const returnAddresses = table<{
  merchantId: number
  address: string
  contactName: string
  contactPhone: string
}>('returnAddresses', () => [
  {
    merchantId: 11,
    address: '浙江省杭州市滨江区江南大道 1088 号 1 号库',
    contactName: '售后组',
    contactPhone: '0571-80000011',
  },
])
