/*
 * Tests the address list and its forms, both on their own and as pages that another page opens to
 * get an address. In the second case the page below holds `data.address`, and the tests read it
 * through `topPage()` or a kept reference after the address page has closed. Saved results are
 * read from the platform's `addresses` rows, and `fault` makes a single request go wrong so that a
 * second try can be watched.
 */
import { expect, test } from 'vitest'
import { addresses } from '@server/tables/account/addresses'
import { createPlatform } from '@server/index'
import { navigateTo, topPage } from '@/kit/pages'
import {
  answer,
  fault,
  openApp,
  settled,
  route,
  seen,
  sees,
  tap,
  toast,
  type,
} from '../support/app'

/**
 * Gives pairs such as [501, 0], so one comparison shows both who is the default and that nobody
 * else is.
 */
const defaults = (platform: Awaited<ReturnType<typeof openApp>>) =>
  platform.rows(addresses).map(({ id, isDefault }) => [id, isDefault])

test('a tapped address becomes the only default one', async () => {
  const platform = await openApp({ route: '/mine/address/address', user: 1001 })
  await sees('林建国')
  await tap('林建国')
  expect(defaults(platform)).toEqual([
    [501, 0],
    [502, 1],
  ])
})

test('a chosen address goes to the page that asked, which is shown again', async () => {
  await openApp({ route: '/pages/index/index', user: 1001 })
  navigateTo('/mine/address/address?isChoose=1')
  await tap('林建国')
  expect(route()).toBe('pages/index/index')
  // By now the address page has closed, so the top page is the one that asked.
  expect(topPage()?.data.address).toMatchObject({ id: 502, house: '平江路 18 号' })
})

/** Picks the first district of the first city of a province. */
async function pickProvince(name: string) {
  await tap('请选择所在地区')
  await tap(name)
  await tap('确认')
}

// Nothing in this test taps 设为默认; the address becomes the default by being the first.
test('somebody’s first address is the one that his orders ask for', async () => {
  const platform = await openApp({ route: '/mine/addAddress/addAddress', user: 1003 })
  await type('请填写收货人姓名', '苏雨晴')
  await type('请填写手机号', '13800000003')
  await pickProvince('浙江省')
  await type('如街道、门牌号', '文二西路 700 号')
  await tap('确定')
  expect(platform.rows(addresses).at(-1)).toMatchObject({ uid: 1003, isDefault: 1 })
})

test('a new address is saved as its form says and goes to the page that asked for one', async () => {
  const platform = await openApp({ route: '/pages/index/index', user: 1001 })
  navigateTo('/mine/addAddress/addAddress?isChoose=true')
  await settled()
  // Each row pairs the message expected on saving with the step that mends it. The name comes
  // twice because ' ，。' is typed but still counts as empty. The next try, '王 小-明', passes and is
  // saved as 王小明, without blank and hyphen.
  const refusals: [text: string, step: () => Promise<void>][] = [
    ['请填写收货人姓名', () => type('请填写收货人姓名', ' ，。')],
    ['请填写收货人姓名', () => type('请填写收货人姓名', '王 小-明')],
    ['请填写手机号', () => type('请填写手机号', '13800000007')],
    ['请选择收货人地区', () => pickProvince('江苏省')],
    ['请输入详细地址', () => type('如街道、门牌号', '中山路 1 号')],
  ]
  for (const [refusal, step] of refusals) {
    await tap('确定')
    expect(toast()).toBe(refusal)
    await step()
  }
  await tap('设为默认')
  // The save is refused once: the form must stay open with its entries, so that the second tap can
  // send them again.
  fault(platform, { path: '/api/address/save', kind: 'refuse', message: '保存失败', times: 1 })
  await tap('确定')
  expect([toast(), route()]).toEqual(['保存失败', 'mine/addAddress/addAddress'])

  await tap('确定')
  expect(route()).toBe('pages/index/index')
  expect(topPage()?.data.address).toMatchObject({
    name: '王小明',
    phone: '13800000007',
    address: '江苏省 南京市 玄武区 ',
    region: '江苏省,南京市,玄武区',
    house: '中山路 1 号',
  })
  // The new address was marked as default, so 501 has to give that up. The slice leaves out the
  // new row.
  expect(defaults(platform).slice(0, 2)).toEqual([
    [501, 0],
    [502, 0],
  ])
})

test('the page that holds an address hears of its change and of its end, not of others', async () => {
  await openApp({ route: '/pages/index/index', user: 1001 })
  const holder = topPage()!
  // The holder has only the id at first, so any further field seen later must have come from the
  // change.
  holder.setData({ address: { id: 501 } })
  // Opens the list above the holder, edits or deletes one address and goes back, so each call
  // starts from the same page.
  const change = async (name: string, button: string) => {
    navigateTo('/mine/address/address?isChoose=true&addressId=501')
    await tap(`编辑${name}的地址`)
    await sees('编辑地址')
    if (button === '确定') await type('如街道、门牌号', '新街 8 号')
    await tap(button)
    if (button === '删除') await answer('confirm')
    expect(route()).toBe('mine/address/address')
    topPage()!.back()
  }
  // 林建国 has the address 502 while the holder has 501, so neither his edit here nor his deletion
  // below may touch it.
  await change('林建国', '确定')
  expect(holder.data.address).toEqual({ id: 501 })
  await change('林小满', '确定')
  expect(holder.data.address).toMatchObject({
    id: 501,
    address: '浙江省 杭州市 西湖区 ',
    house: '新街 8 号',
  })
  await change('林建国', '删除')
  expect(holder.data.address).toMatchObject({ id: 501 })
  await change('林小满', '删除')
  // The end of its own address empties the holder, rather than leaving an id that no longer
  // exists.
  expect(holder.data.address).toEqual({})
  navigateTo('/mine/address/address')
  // The button shows that the list has been drawn; without this wait the missing names would prove
  // nothing.
  await sees('新增收货地址')
  expect(seen()).not.toContain('林')
})

test('an address that did not open can be asked for again', async () => {
  const platform = createPlatform()
  // The fault has to be in place before the app opens, since the page asks for its address on
  // opening. It strikes once, so the retry succeeds.
  fault(platform, { path: '/api/address/get', kind: 'fail', times: 1 })
  await openApp({ route: '/mine/editAddress/editAddress?id=501', user: 1001, platform })
  await tap('重试')
  expect(seen()).toContain('浙江省 杭州市 西湖区')
})
