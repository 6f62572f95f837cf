/*
 * Pins the labels of visitor codes and the size, order and shape of the bank and region lists.
 */
import { expect, test } from 'vitest'
import { getUserFrom, getUserSource } from '@/rules/member/codes'
import { bank, mArea } from '@/rules/bankArea'

test('codes of visitors have their labels, whether they come as numbers or texts', () => {
  // A code without a label, such as 18 here or 5 below, gives an empty text and not undefined.
  expect([getUserSource(8), getUserSource('17'), getUserSource(18)]).toEqual([
    '素材分享',
    'h5商城',
    '',
  ])
  expect([getUserFrom(9), getUserFrom('4'), getUserFrom(5)]).toEqual(['APP', '企微好友', ''])
})

test('the payout forms get the banks and regions as lists of their own', () => {
  expect(bank()).toHaveLength(28)
  expect(bank()[10]).toEqual({ code: '03134402', name: '平安银行' })

  const provinces = mArea()
  expect(provinces).toHaveLength(34)
  expect(provinces.flatMap((province) => province.children)).toHaveLength(378)
  expect(provinces[0]).toEqual({
    value: '0011',
    label: '北京市',
    children: [{ value: '1100', label: '北京市' }],
  })
  expect(provinces[17]!.children.at(-1)).toEqual({ value: '4331', label: '吉首' })
  // Removing a child from one result must not show in the next, so a form may alter its list
  // freely.
  provinces[0]!.children.pop()
  expect(mArea()[0]!.children).toHaveLength(1)
})
