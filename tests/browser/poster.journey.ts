/*
 * Sends a poster out from a seller's phone and opens it on a customer's, with the platform's rows
 * as the link between the two. The code made for the poster gives the address that the customer
 * opens, and the seller's page then counts the forwarding. A second, separate test checks that a
 * seller without a card can reach the button for creating one.
 */
import { expect, test } from 'vitest'
import { referrals } from '@server/tables/account/accounts'
import { codes } from '@server/tables/codes'
import { behaviours } from '@server/tables/material/behaviour'
import { isTold, openApp, picture, platform, topPage } from './support'

const POSTER = '/material/poster/index?code=hb2781&rootCode=poster'

test('a poster goes out with its sender, and whoever scans it stands before his tea', async () => {
  const seller = await openApp({ path: POSTER, signedInAs: 1004 })
  const top = topPage(seller)
  const tap = (name: string) => top.getByRole('button', { name }).first().tap()
  await tap('更换文案')
  await top.getByLabel('昵称').fill('陈立的茶桌')
  await top.getByLabel('分享文案').fill('早上好，来一杯')
  await tap('保存')
  await tap('更换落地页')
  await tap('店铺产品')
  await tap('明前特级龙井')
  await picture(seller, 'poster landing')
  await tap('保存')
  await seller.getByText('陈立的茶桌').waitFor()
  await picture(seller, 'poster')
  await tap('一键转发')
  await seller.getByAltText('海报').waitFor()
  await picture(seller, 'poster to send')
  await seller.getByText('保存图片').tap()
  await isTold(seller, '图片保存成功')

  // The newest code belongs to this poster. Its scene is JSON text, and the parentCode inside must
  // turn up again in the recorded forwarding.
  const { key, page, scene } = platform.rows(codes).at(-1)!
  const { parentCode } = JSON.parse(scene)
  await expect
    .poll(() => platform.rows(behaviours).filter(({ bindId }) => bindId === 'hb2781'))
    .toContainEqual(expect.objectContaining({ behaviorType: 5, uid: 1004, code: parentCode }))

  // Stands for the scan: the page and key come from the stored code, not from a fixed address.
  const customer = await openApp({ path: `/${page}?scene=${key}`, signedInAs: 1001 })
  await customer.getByText('明前特级龙井').first().waitFor()
  // Whoever opens it is noted as referred by the seller, whose id is text here.
  await expect.poll(() => platform.rows(referrals).at(-1)).toMatchObject({ uid: 1001, pid: '1004' })

  await seller.reload()
  await seller.getByText('1次转发').waitFor()
})

test('who has no card yet is led to the note that says so', async () => {
  const path = '/material/poster/index?code=hb2786&rootCode=poster'
  const seller = await openApp({ path, signedInAs: 1002 })
  const create = seller.getByRole('button', { name: '创建' })
  // Nothing lies over it, neither the edge of the screen nor the bar.
  await expect
    .poll(() =>
      create.evaluate((button) => {
        const { x, y, width, height } = button.getBoundingClientRect()
        // Asks what is drawn at the middle of the button. A button at x 100 and 80 wide is probed
        // at 140; the button or something inside it must answer.
        return button.contains(document.elementFromPoint(x + width / 2, y + height / 2))
      }),
    )
    .toBe(true)
  await picture(seller, 'poster without a card')
})
