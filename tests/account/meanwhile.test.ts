/*
 * Describes five forms for `keepsBoth`, each about a record that changes on the server while its
 * page is open. In each case `meanwhile` writes one field straight into the stored row, `typed`
 * changes a different field through the page, and `both` expects the row read by `held` to carry
 * the two changes together. A form that sent back its whole stale copy would fail here.
 */
import { expect } from 'vitest'
import { addresses } from '@server/tables/account/addresses'
import { people } from '@server/people'
import { relatives } from '@server/tables/account/relatives'
import { companies } from '@server/tables/account/companies'
import { tap, type } from '../support/app'
import { keepsBoth } from '../support/meanwhile'

const MANAGER = 1005
const PICTURE = 'https://a.test/new.png'

keepsBoth({
  'an address': {
    route: '/mine/editAddress/editAddress?id=502',
    user: 1001,
    shows: '详细信息',
    meanwhile: ({ rows }) => void (rows(addresses)[1]!.house = '新家 1 号'),
    typed: () => type('请填写手机号', '13900000000'),
    save: '确定',
    // Reads the same index that `meanwhile` wrote to, which has to be the row that id 502 in the
    // route opens.
    held: ({ rows }) => rows(addresses)[1],
    both: expect.objectContaining({ house: '新家 1 号', phone: '13900000000' }),
  },
  'what somebody says of himself': {
    route: '/mine/userinfo/userinfo',
    user: 1001,
    shows: '昵称',
    meanwhile: ({ rows }) => void (rows(people)[0]!.nickName = '小满'),
    typed: () => type('请输入详细地址', '中山路 1 号'),
    save: '确定',
    held: ({ rows }) => rows(people)[0],
    both: expect.objectContaining({ nickName: '小满', address: '中山路 1 号' }),
  },
  'a relative': {
    route: '/mine/addFamily/addFamily?id=2802',
    user: 1001,
    shows: '成员关系',
    meanwhile: ({ rows }) => void (rows(relatives)[1]!.name = '王兰'),
    typed: () => type('用于接收短信，请仔细填写', '13900000009'),
    save: '确定',
    held: ({ rows }) => rows(relatives)[1],
    both: expect.objectContaining({ name: '王兰', tel: '13900000009' }),
  },
  'who stands behind a company': {
    route: '/mine/company/company',
    user: 1003,
    // Puts the company into the state that the form needs, licence picture included, so that only
    // the name of the person is left to type.
    prepare: ({ rows }) => void Object.assign(rows(companies)[0]!, { status: 3, license: PICTURE }),
    shows: '企业负责人',
    meanwhile: ({ rows }) => void (rows(companies)[0]!.address = '天目山路 20 号'),
    typed: () => type('请输入企业负责人真实姓名', '苏晴'),
    save: '提交认证',
    confirms: true,
    held: ({ rows }) => rows(companies)[0],
    both: expect.objectContaining({ address: '天目山路 20 号', nickName: '苏晴' }),
  },
  'how a company introduces itself': {
    route: '/auth/companySuccess/success',
    user: MANAGER,
    shows: 'Morvane云平台',
    meanwhile: ({ rows }) => void (rows(companies)[2]!.title = 'Morvane'),
    async typed() {
      await tap('修改公司简介')
      await type(/简介/, '做茶，也做盒子')
    },
    held: ({ rows }) => rows(companies)[2],
    both: expect.objectContaining({ title: 'Morvane', brief: '做茶，也做盒子' }),
  },
})
