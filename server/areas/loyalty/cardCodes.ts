import type { CardCode, UsedCode } from '@/records/storeOrder'
import { readJson, same } from '@/rules/loose'
import { people } from '../../people'
import { area, type Call } from '../../platform'
import { stateOfUse } from '../../steps/loyalty/serviceCards'
import { redeemUse } from '../../steps/order/deliveries'
import { refuse } from '../../table'
import {
  codeOf,
  coupons,
  redeemCoupon,
  stateOfTaken,
  takenCoupons,
  type TakenCoupon,
} from '../../tables/loyalty/coupons'
import { cardUses, type CardUse } from '../../tables/loyalty/serviceCards'
import { acting, managedStores } from '../../tables/member/staff'
import { products, sells } from '../../tables/product/products'
import { stores, type KeptStore } from '../../tables/store/stores'

/** What a customer shows at the counter: a visit of a service, or a coupon. */
type Shown = { use: CardUse } | { taken: TakenCoupon }

const couponOf = ({ rows }: Call, { couponId }: TakenCoupon) =>
  rows(coupons).find(({ id }) => id === couponId)!

/** Whether this store serves it, or takes it. */
function isFor(call: Call, shown: Shown, store: KeptStore): boolean {
  if ('taken' in shown) {
    const { merchantId } = couponOf(call, shown.taken)
    return merchantId === undefined || merchantId === store.id
  }
  const { productId, merchantName } = shown.use
  const product = call.rows(products).find(({ id }) => id === productId)
  return product ? sells(store, product) : store.title === merchantName
}

/** Only the people of a store that the code is for learn whose it is. */
function find(call: Call): Shown & { store: KeptStore } {
  const { rows } = call
  const own = managedStores(call).map(({ id }) => id)
  const code = call.text('code').trim()
  const use = rows(cardUses).find((each) => each.code === code)
  const taken = rows(takenCoupons).find((each) => [codeOf(each), String(each.id)].includes(code))
  const shown = use ? { use } : taken ? { taken } : refuse('核销码不存在')
  const store = rows(stores).find((each) => own.includes(each.id) && isFor(call, shown, each))
  return store ? { ...shown, store } : refuse('该核销码不能在您的门店使用')
}

function useRecord(call: Call, use: CardUse): CardCode {
  const { merchantName, pic, title, specs, money } = use
  return {
    state: stateOfUse(call, use),
    code: use.code,
    exspireTime: use.expireTime,
    showProduct: {
      merchantName,
      pic,
      title,
      specs: readJson<{ value: string }[]>(specs, []),
      money,
      quantity: 1,
    },
  }
}

function couponRecord(call: Call, taken: TakenCoupon): CardCode {
  const coupon = couponOf(call, taken)
  return {
    state: stateOfTaken(call, taken),
    code: codeOf(taken),
    exspireTime: `${coupon.couponEnd} 23:59:59`,
    showProduct: {
      merchantName: coupon.title,
      pic: coupon.couponIcon ?? '',
      title: coupon.couponTitle,
      specs: coupon.couponBrief ? [{ value: coupon.couponBrief }] : [],
      money: coupon.couponAmount,
      quantity: 1,
    },
  }
}

/** Visits of services and coupons, verified at the counter by their codes. */
export default area(({ get, once, platform }) => {
  get('/api/v3/secondary/card/writeDetail', (call): CardCode => {
    const shown = find(call)
    const { uid, useTime, useUser, writeMerchant } = 'use' in shown ? shown.use : shown.taken
    const holder = call.rows(people).find(({ id }) => same(id, uid))
    return {
      ...('use' in shown ? useRecord(call, shown.use) : couponRecord(call, shown.taken)),
      nickName: holder?.nickName,
      phone: holder?.mobile,
      useTime,
      useUser,
      writeMerchant,
    }
  })

  once('/api/v3/secondary/card/write', (call) => {
    const shown = find(call)
    const by = { writeMerchant: shown.store.title, useUser: acting(call).realName ?? '' }
    if ('use' in shown) redeemUse(platform, shown.use, by)
    else redeemCoupon(platform, shown.taken, by)
  })

  get('/api/v3/secondary/card/writeRecord', (call) => {
    const { rows, text } = call
    const { realName } = acting(call)
    const own = managedStores(call).map(({ title }) => title)
    const served = rows(cardUses).map((use) => ({ ...use, productPic: use.pic }))
    const redeemed = rows(takenCoupons)
      .filter(({ useTime }) => useTime)
      .map((taken) => {
        const { couponTitle: title, couponIcon: productPic = '' } = couponOf(call, taken)
        return { ...taken, code: codeOf(taken), title, productPic }
      })
    const list = [...served, ...redeemed]
      .filter(({ useTime, code }) => useTime && code.includes(text('search').trim()))
      .filter(
        ({ useUser, writeMerchant }) => useUser === realName || own.includes(writeMerchant ?? ''),
      )
      .toSorted((a, b) => b.useTime!.localeCompare(a.useTime!))
      .map(({ id, useTime, code, productPic, title }): UsedCode => ({
        id,
        useTime: useTime!,
        code,
        productPic,
        proudctName: title,
        quantity: 1,
      }))
    return { list: call.page(list), total: list.length }
  })
})
