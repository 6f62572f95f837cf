/*
 * Checks how a buyer's details pass between the form, the platform's table and the signed-in user.
 * The tests change rows of a fresh platform before opening the form, then type, save and look at
 * those same rows, which the server updates in place. The last test leaves the form and checks
 * that the map shows the store of the order opened before it.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import { expectOutcome } from '@/kit/messaging'
import { navigateTo } from '@/kit/pages'
import { currentUser } from '@/utils/request'
import {
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
  type,
} from '../support/app'

test('a buyer keeps his details: phone from the platform, district by its code, legal name', async () => {
  const platform = createPlatform()
  const buyer = platform.rows(people)[0]!
  Object.assign(buyer, { mobile: '', district: '320102', areaAdd: '江苏省南京市玄武区' })
  await openApp({ route: '/product/info/info', user: 1001, platform })
  expectOutcome('phoneNumber', 'accepted')
  await tap('立即获取')
  await sees(/手机 ?139\d{8}/)

  // The picker is confirmed without moving it, so it must open at the district stored under 320102
  // for that code to survive the saving.
  await tap('江苏省南京市玄武区')
  await tap('确认')
  await sees('江苏省南京市玄武区')
  await type('请输入真实姓名', '林')
  await tap('确定')
  expect(toast()).toBe('请输入正确真实姓名（至少2位汉字）')
  // One character was refused above; a middle dot within the name is allowed.
  await type('请输入真实姓名', '林·小满')
  await tap('确定')
  expect(buyer).toMatchObject({ realName: '林·小满', district: '320102', gender: '2' })
  expect([route(), currentUser()?.realName]).toEqual(['pages/user/user', '林·小满'])
})

test('an older account that has the phone is signed in from then on, and keeps its details', async () => {
  const platform = createPlatform()
  const own = platform.rows(people)[0]!
  own.mobile = ''
  const route = '/product/info/info'
  const getPhone = async () => {
    // The answer to the phone request has to be settled before the tap that triggers it.
    expectOutcome('phoneNumber', 'accepted')
    await tap('立即获取')
    await sees(/手机 ?139\d{8}/)
  }
  await openApp({ route, user: own.id, platform })
  await getPhone()
  // Copied now, since own is the live row: compared with itself later, it would match whatever had
  // been written to it.
  const { nickName, realName, avatar } = own
  platform.rows(people).push({ id: 99, nickName: '用户0099', avatar: 'new.png', isTmpAccount: 1 })
  await openApp({ route, user: 99, platform })
  await type('请输入真实姓名', '林小小')
  await type('请输入详细地址', '文三路 90 号')
  await getPhone()
  await tap('确定')
  // The typed name and the newer account's nickname and picture give way to what the older account
  // has, while the address typed on the way is saved to it.
  expect(own).toMatchObject({ nickName, realName, avatar, address: '文三路 90 号' })
  expect(currentUser()?.id).toBe(own.id)
})

test('details that did not come are not overwritten', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/api/user/info', kind: 'fail', times: 1 })
  await openApp({ route: '/product/info/info', user: 1001, platform })
  // Without loaded details there is no button to save with, so empty fields cannot replace what
  // the server holds.
  expect(seen()).not.toContain('确定')
  await tap('重试')
  await type('请输入昵称', '小满')
  await tap('确定')
  // Only the nickname was typed; the legal name comes from the retried call and goes back
  // unchanged.
  expect(platform.rows(people)[0]).toMatchObject({ nickName: '小满', realName: '林小满' })
})

test('the map shows the store that serves the order', async () => {
  await openApp({
    route: '/product/subOrder/subOrder?ids=6001&merchantId=12&orderType=1',
    user: 1001,
  })
  await sees('青屿茶事')
  // No store is passed in the route, so the map has to take it from the order opened before.
  navigateTo('/product/map/map')
  await settled()
  expect(await screen().findByLabelText('青屿茶事·西溪店的位置')).toBeTruthy()
})
