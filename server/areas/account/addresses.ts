import type { Address } from '@/records/address'
import { area, type Call } from '../../platform'
import { refuse, table } from '../../table'
import { isStaff } from '../../tables/member/staff'

interface OwnedAddress extends Address {
  uid: number
}

export const addresses = table<OwnedAddress>('addresses', () => [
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
])

const own = ({ rows, user }: Call) => rows(addresses).filter((address) => address.uid === user.id)

function find(call: Call): OwnedAddress {
  return own(call).find(({ id }) => id === call.number('id')) ?? refuse('地址不存在')
}

const standard = (call: Call) =>
  call.visitor ? own(call).find((row) => row.isDefault === 1) : null

/** A user has one default address at most. */
function makeDefault(call: Call, address: OwnedAddress): void {
  for (const other of own(call)) other.isDefault = other === address ? 1 : 0
}

export default area(({ get, post }) => {
  get('/api/address/list', (call) => ({ list: call.page(own(call)), total: own(call).length }))
  get('/api/address/get', find)
  /** Those of a customer that staff order for. */
  get('/api/address/noLogin/list', (call) => {
    const uid = call.number('uid') || call.user.id
    if (uid !== call.user.id && !isStaff(call)) refuse('您没有查看顾客地址的权限')
    return { list: call.rows(addresses).filter((address) => address.uid === uid) }
  })
  get('/api/address/get/default', standard)
  get('/api/address/default', standard)

  post('/api/address/save', (call) => {
    const { text, number, user } = call
    if (!text('phone') || !text('house')) refuse('请填写完整的收货地址')
    const address = number('id') ? find(call) : { uid: user.id, id: call.newId() }
    const saved = Object.assign(address, {
      name: text('name'),
      phone: text('phone'),
      address: text('address'),
      region: text('region'),
      house: text('house'),
      isDefault: number('isDefault'),
    })
    if (!number('id')) call.rows(addresses).push(saved)
    if (saved.isDefault) makeDefault(call, saved)
    return saved
  })

  post('/api/address/set/default', (call) => makeDefault(call, find(call)))

  post('/api/address/delete', (call) => {
    const all = call.rows(addresses)
    all.splice(all.indexOf(find(call)), 1)
  })
})
