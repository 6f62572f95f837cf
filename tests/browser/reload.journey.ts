import { expect, test } from 'vitest'
import { expectRoute, openApp } from './support'

test('what is typed, chosen and open is there again when the phone has loaded the app anew', async () => {
  const phone = await openApp({ path: '/mine/address/address', signedInAs: 1001 })
  await phone.getByRole('button', { name: '新增收货地址' }).tap()
  await phone.getByPlaceholder('请填写收货人姓名').fill('王小明')
  await phone.getByText('请选择所在地区').tap()
  await phone.getByText('确认').tap()
  await phone.getByText('北京市 北京市 东城区').waitFor()

  await phone.reload()
  const name = phone.getByPlaceholder('请填写收货人姓名')
  await expect.poll(() => name.inputValue()).toBe('王小明')
  await phone.getByText('北京市 北京市 东城区').waitFor()
  await phone.getByLabel('返回').tap()
  await expectRoute(phone, 'mine/address/address')
  await phone.getByText('林建国').waitFor()
  // Left for good: a new form is empty.
  await phone.getByRole('button', { name: '新增收货地址' }).tap()
  await expect.poll(() => name.inputValue()).toBe('')
})

test('back closes what lies open on the lowest page before it leaves the app', async () => {
  const phone = await openApp({ path: '/product/detail/detail?id=2001' })
  const choice = phone.getByRole('dialog')
  const open = async () => {
    await phone.getByText('加入购物车').first().tap()
    await choice.waitFor()
  }
  await open()
  await phone.goBack()
  await choice.waitFor({ state: 'hidden' })
  await expectRoute(phone, 'product/detail/detail')
  // The browser's way forward opens nothing.
  await phone.goForward()
  await open()
  await phone.reload()
  await phone.getByText('加入购物车').first().waitFor()
  await expect.poll(() => phone.evaluate(() => history.state.isOver)).toBe(false)
  await phone.goBack()
  await phone.waitForURL('about:blank')
})
