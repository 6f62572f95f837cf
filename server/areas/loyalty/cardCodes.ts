import type { CardCode, UsedCode } from '@/records/storeOrder'
import { readJson } from '@/rules/loose'
import { people } from '../../people'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { cardUses, stateOfUse, type CardUse } from '../../tables/loyalty/serviceCards'
import { acting, managedStores } from '../../tables/member/staff'
import { redeemUse } from '../../tables/order/deliveries'

/** Only the people of a store learn whose a code is. */
function find(call: Call): CardUse {
  acting(call)
  const code = call.text('code').trim()
  return call.rows(cardUses).find((use) => use.code === code) ?? refuse('核销码不存在')
}

/** Visits of services, verified at the counter by their codes. */
export default area(({ get, once, platform }) => {
  get('/api/v3/secondary/card/writeDetail', (call): CardCode => {
    const use = find(call)
    const { code, expireTime, uid, merchantName, pic, title, specs, money } = use
    const holder = call.rows(people).find(({ id }) => id === uid)
    return {
      state: stateOfUse(call, use),
      code,
      exspireTime: expireTime,
      showProduct: {
        merchantName,
        pic,
        title,
        specs: readJson<{ value: string }[]>(specs, []),
        money,
        quantity: 1,
      },
      nickName: holder?.nickName,
      phone: holder?.mobile,
      useTime: use.useTime,
      useUser: use.useUser,
      writeMerchant: use.writeMerchant,
    }
  })

  once('/api/v3/secondary/card/write', (call) => {
    const use = find(call)
    const { realName = '' } = acting(call)
    const [store] = managedStores(call)
    redeemUse(platform, use, { writeMerchant: store?.title ?? '', useUser: realName })
  })

  get('/api/v3/secondary/card/writeRecord', (call) => {
    const { realName } = acting(call)
    const own = managedStores(call).map(({ title }) => title)
    const search = call.text('search').trim()
    const list = call
      .rows(cardUses)
      .filter(({ useTime, code }) => useTime && code.includes(search))
      .filter(
        ({ useUser, writeMerchant }) => useUser === realName || own.includes(writeMerchant ?? ''),
      )
      .toSorted((a, b) => b.useTime!.localeCompare(a.useTime!))
      .map(({ id, useTime, code, pic, title }): UsedCode => ({
        id,
        useTime: useTime!,
        code,
        productPic: pic,
        proudctName: title,
        quantity: 1,
      }))
    return { list: call.page(list), total: list.length }
  })
})
