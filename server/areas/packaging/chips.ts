/*
 * Takes an order for chips that go with a packaging order, and shows the page for a chip's code.
 * The order handler looks up the packaging order, the quantity, the address and the delivery in
 * turn, and calls orderChips only once they have all passed, so a refusal leaves no order behind.
 */
import { html } from 'hono/html'
import type { Deliver } from '@/records/packaging'
import { isOn, readJson, same } from '@/rules/loose'
import { orderTypes } from '@/rules/orderTypes'
import { areWhole, chipsTotal } from '@/rules/packaging/quotation'
import { count, listOf, readFields, text } from '../../fields'
import { outsidePage } from '../../outside'
import { area } from '../../platform'
import { instalments } from '../../steps/packaging/instalments'
import { orderChips } from '../../steps/packaging/orders'
import { keeps } from '../../steps/store/signing'
import { refuse } from '../../table'
import { addresses } from '../../tables/account/addresses'
import { orders } from '../../tables/order/orders'
import { stores } from '../../tables/store/stores'

/** Chips, from their order to the page that they open. */
export default area(({ once, platform }) => {
  once('/api/v3/morvane/order/chip/order', (call) => {
    const { rows, user, data } = call
    const packaging = rows(orders).find(
      ({ id, orderType }) => same(id, data.formOrderId) && same(orderType, orderTypes.packaging),
    )
    // An unknown order and one whose merchant the user does not keep get the same answer, so the
    // reply does not tell which ids exist.
    if (!packaging || !keeps(call, user, packaging.merchantId)) return refuse('订单不存在')
    const { productList } = readFields(call, {
      productList: listOf({ quantity: count('请填写芯片数量') }, '请填写芯片数量'),
    })
    const address = call.own(addresses).find(({ id }) => same(id, data.addressId))
    if (!address) return refuse('请选择收货地址')
    // The stages that were sent are replaced by what instalments makes of them; the spread has to
    // come first for that.
    const sent = readJson<Deliver>(data.deliver, {} as Deliver)
    const deliver = { ...sent, stages: instalments(sent.stages) }
    readFields({ data: deliver }, { deliveryDate: text('请选择交货日期', 10) })
    // Nobody but their buyer has drawn up these instalments.
    if (same(deliver.type, 2) && !areWhole(deliver.stages)) refuse('各期付款比例合计应为100%')
    // Only the first entry counts. The total is worked out from its quantity here, not taken from
    // the call.
    const { quantity } = productList[0]!
    return orderChips(platform, packaging, {
      uid: user.id,
      merchantId: rows(stores).find(({ isDefault }) => isOn(isDefault))!.id,
      quantity,
      total: chipsTotal(quantity),
      deliver,
      address,
    })
  })

  platform.app.get('/outside/trace', ({ req }) =>
    outsidePage(
      '正品溯源',
      html`<p>防伪编码：${req.query('code') ?? ''}</p>
        <main>
          <p>官方正品，请放心使用</p>
          <p>包装：禾木包装制造 · 芯片：微芯智能标签</p>
        </main>`,
    ),
  )
})
