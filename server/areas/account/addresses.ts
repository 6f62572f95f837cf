/*
 * Keeps the delivery addresses of users and sees that one of them is the default. Lookups by id go
 * through find, which searches just the caller's own rows, so an id of somebody else is refused
 * like a missing one. Saving and deleting both end in makeDefault where the default may have to
 * move.
 */
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { addresses, type OwnedAddress } from '../../tables/account/addresses'
import { isStaff } from '../../tables/member/staff'

function find(call: Call): OwnedAddress {
  return call.own(addresses).find(({ id }) => id === call.number('id')) ?? refuse('地址不存在')
}

/**
 * A guest gets null here instead of a search through rows of his own.
 */
const standard = (call: Call) =>
  call.visitor ? call.own(addresses).find((row) => row.isDefault === 1) : null

/** A user has one default address at most. */
function makeDefault(call: Call, address: OwnedAddress): void {
  for (const other of call.own(addresses)) other.isDefault = other === address ? 1 : 0
}

export default area(({ get, post, once, createOnce }) => {
  get('/api/address/list', (call) => ({
    list: call.page(call.own(addresses)),
    total: call.own(addresses).length,
  }))
  get('/api/address/get', find)
  /** Those of a customer that staff order for. */
  get('/api/address/noLogin/list', (call) => {
    // A missing or zero uid means the caller himself, who needs no staff rights for his own list.
    const uid = call.number('uid') || call.user.id
    if (uid !== call.user.id && !isStaff(call)) refuse('您没有查看顾客地址的权限')
    return { list: call.rows(addresses).filter((address) => address.uid === uid) }
  })
  get('/api/address/get/default', standard)
  get('/api/address/default', standard)

  createOnce('/api/address/save', (call) => {
    const { text, number, user } = call
    if (!text('phone') || !text('house')) refuse('请填写完整的收货地址')
    // With an id this is the stored row itself, so the assignment below changes it in place and no
    // push is needed.
    const address = number('id') ? find(call) : { uid: user.id, id: call.newId() }
    const saved = Object.assign(address, {
      name: text('name'),
      phone: text('phone'),
      address: text('address'),
      region: text('region'),
      house: text('house'),
      isDefault: number('isDefault'),
    })
    // Counted before the push, because afterwards the new row would count itself and no address
    // would ever be the first.
    const isFirst = !call.own(addresses).length
    if (!number('id')) call.rows(addresses).push(saved)
    // Orders ask for the default one.
    if (saved.isDefault || isFirst) makeDefault(call, saved)
    return saved
  })

  post('/api/address/set/default', (call) => makeDefault(call, find(call)))

  once('/api/address/delete', (call) => {
    const all = call.rows(addresses)
    const gone = find(call)
    all.splice(all.indexOf(gone), 1)
    // Read after the splice, so the first address that remains takes over, and none does when the
    // list is empty.
    const [next] = call.own(addresses)
    if (gone.isDefault === 1 && next) makeDefault(call, next)
  })
})
