/*
 * Registers a program through its form, has it refused on the platform's side and files it again.
 * One platform serves both openings, so the refusal is still there when the app is opened anew.
 */
import { expect, test } from 'vitest'
import { miniPrograms } from '@server/tables/store/miniPrograms'
import { topPage } from '@/kit/pages'
import { openApp, sees, tap, toast, type } from '../support/app'
import { play } from '../support/backstage'

test('a program is registered once, and its refusal says why', async () => {
  const platform = await openApp({ route: '/auth/applet/index', user: 1002 })
  await tap('提交')
  expect(toast()).toBe('企业名不能为空')
  await type('需与工商部门登记信息一致', '杭州青屿茶业有限公司')
  topPage()!.setData({ codeType: 1 })
  await type('输入企业代码', '91330106MA2H0012X2')
  await type('输入法人姓名', '周启明')
  await type('输入法人微信号', 'zhou-tea')
  await type('输入联系电话', '13800000002')
  await tap('提交')
  await sees('请前去当前提交的对应法人微信上')
  play(platform, '青屿茶业', '不通过')
  await openApp({ route: '/auth/applet/index', user: 1002, platform })
  await sees('审核失败：法人信息与营业执照不符')
  await tap('重新提交')
  await sees('请前去当前提交的对应法人微信上')
  // Filing again after the refusal must leave one row, not add a second.
  expect(platform.rows(miniPrograms)).toHaveLength(1)
})
