/*
 * Takes in photographed prescriptions, shows them to the customer who sent them and lets the
 * backstage role answer. A new upload has state 0, which is what the role filters on; a quote goes
 * through `price`, a refusal writes state 2 and a reason into the row itself. The status route is
 * separate: it reads the state of an order, not of an upload.
 */
import { isOn, same } from '@/rules/loose'
import { orderStates as S } from '@/rules/order/order'
import { readFields, text } from '../../fields'
import { area, dateText } from '../../platform'
import { refuse } from '../../table'
import { addresses } from '../../tables/account/addresses'
import { orders } from '../../tables/order/orders'
import { stateOf } from '../../tables/order/orderState'
import { price, uploads, type KeptUpload } from '../../tables/prescription/uploads'
import { stores } from '../../tables/store/stores'

/**
 * Keeps `uid` and `merchantId` out of the answer; both reading routes pass their rows through it.
 */
const shown = ({ uid, merchantId, ...upload }: KeptUpload) => upload

export default area(({ get, post, once, platform }) => {
  once('/api/orderdurg/save', (call) => {
    const { data, user, now, newId } = call
    const sent = readFields(call, {
      drugImgUrl: text('请上传处方图片', 2000),
      remarks: text(),
    })
    const address =
      call.own(addresses).find(({ id }) => same(id, data.addressId)) ?? refuse('请选择收货地址')
    // The upload gets its own copy of these fields, so replacing them in the address book later
    // doesn't change where it was sent from.
    const { address: place, house, name, phone } = address
    const all = call.rows(stores)
    // An id that matches no store falls back to the first one, so the table of stores must not be
    // empty.
    const store = all.find(({ id }) => same(id, data.merchantId)) ?? all[0]!
    call.rows(uploads).unshift({
      ...sent,
      id: newId(),
      uid: user.id,
      merchantId: store.id,
      isFrying: isOn(data.isFrying) ? 1 : 0,
      isPregnant: isOn(data.isPregnant) ? 1 : 0,
      state: 0,
      createDate: dateText(now),
      addressDTO: { address: place, house, name, phone },
    })
  })

  get('/api/orderdurg/page', (call) =>
    call.visitor ? call.page(call.own(uploads)).map(shown) : [],
  )
  get('/api/orderdurg/getOrderDrug', (call) =>
    shown(call.own(uploads).find(({ id }) => same(id, call.data.id)) ?? refuse('处方不存在')),
  )

  /** 1 over, 3 failed, 2 still running. */
  post('/api/orderdurg/drugStatus', (call) => {
    const order = call.own(orders).find(({ id }) => same(id, call.data.orderId))
    if (!order) return refuse('订单不存在')
    const state = stateOf(order, call)
    // Any state outside these two pairs is reported as 1, whatever else the order may be waiting
    // for.
    const runs = state === S.consulting || state === S.prescriptionChecked
    const hasFailed = state === S.notPrescribed || state === S.prescriptionRefused
    return { orderId: order.id, checkType: hasFailed ? 3 : runs ? 2 : 1 }
  })

  platform.roles.push({
    title: '门店：按方抓药',
    rows: () =>
      platform
        .rows(uploads)
        .filter(({ state }) => same(state, 0))
        .map((upload) => ({
          text: `处方${upload.id} ${upload.addressDTO?.name}`,
          steps: {
            报价86元: () => price(platform, upload, '86.00'),
            驳回: () => void Object.assign(upload, { state: 2, reason: '字迹不清，请重新拍摄' }),
          },
        })),
  })
})
