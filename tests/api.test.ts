/*
 * Pins the table of server paths and rights, so that a renamed key or a changed value is noticed.
 */
import { expect, test } from 'vitest'
import { api } from '@/utils/api'

test('server paths and rights go by their names', () => {
  // Paths begin with a slash and rights do not, so this counts the rights. Adding or removing one
  // changes the 17.
  expect(Object.values(api).filter((value) => !value.startsWith('/'))).toHaveLength(17)
  expect(api).toMatchObject({
    upload: '/api/upload',
    product_list: '/api/product/list',
    api_customTab_page: '/api/customTab/page',
    manage_v3_clue_chart: '/manage/v3/clue/chart',
    baiduAI_ocrBusinessLicense: '/baiduAI/ocrBusinessLicense',
    merchant_default: '/api/merchant/getIsdefault',
    card_isExit: '/api/v3/visiting/card/isExist',
    user_team_info: '/api/v3/cloud/user/team/',
    permission_app_user_mark_permission: 'user_mark_permission',
  })
})
