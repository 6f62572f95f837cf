/*
 * Takes three merchants through forms that ask for photos of papers and then wait for a decision,
 * which play gives from backstage. Each test mixes taps on the screen with checks of the
 * platform's rows, so it shows both what the applicant reads and what was filed. Lost answers,
 * reloads and a double tap are put in on purpose, to see that entries are kept and nothing is
 * filed twice. The tests use different people and shops.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { certifications } from '@server/tables/store/certifications'
import { huifuApplications } from '@server/tables/store/huifu'
import { payChannels, splitApplications } from '@server/tables/store/payChannels'
import { play } from '../support/backstage'
import { follow, isTold, loseAnswer, openApp, picture, platform } from './support'

const LIN = 1001
const ZHOU = 1002
const SHEN = 1005
const CHIPS = 14

const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).last().tap()
const write = (page: Page, placeholder: string, text: string) =>
  page.getByPlaceholder(placeholder).fill(text)

/** Takes a photo of a paper on the counter. */
async function photograph(page: Page, caption: string) {
  // Both waits are set up before what triggers them: the chooser before the tap, the upload before
  // the file is handed over.
  const choosing = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: caption }).first().tap()
  const photo = { name: 'paper.png', mimeType: 'image/png', buffer: await page.screenshot() }
  const sending = page.waitForRequest(/\/api\/upload/)
  await (await choosing).setFiles(photo)
  // Without this wait the two checks below could pass at once, because a note that has not
  // appeared yet counts as detached too.
  await sending
  await page.getByText(/上传中|识别中/).waitFor({ state: 'detached' })
  await page.getByRole('status').getByText('%').waitFor({ state: 'detached' })
}

/** The next answer of this path is lost on its way. */
async function offline(page: Page, path: string, step: () => Promise<unknown>) {
  // The loss is arranged first, then the listener, then the step itself. Waiting for the failed
  // request makes sure that the loss has really happened before the test goes on.
  await loseAnswer(page, path)
  const lost = page.waitForEvent('requestfailed')
  await step()
  await lost
}

test('林小满 is refused for a photo, reads why, takes a better one and passes', async () => {
  const page = await openApp({ path: '/auth/personal/index', signedInAs: LIN })
  await write(page, '请输入企业联系人', '林小满')
  await write(page, '请输入企业联系电话', '13800000001')
  // Two different calls fail in turn: first the upload itself, then the reading of the licence
  // after an upload that worked. The third try meets no arranged loss.
  await offline(page, '/api/upload', () => photograph(page, '上传营业执照'))
  await press(page, '放弃')
  await offline(page, '/baiduAI/ocrBusinessLicense', () => photograph(page, '上传营业执照'))
  await isTold(page, '网络不给力')
  await photograph(page, '上传营业执照')
  await photograph(page, '法人身份人像面')
  await photograph(page, '法人身份国徽面')
  await write(page, '请输入营业执照上的全称', '杭州小满茶铺')
  await picture(page, 'certification')
  // Used for the first attempt and again after the refusal, so the checkbox has to be ticked anew
  // each time.
  const submit = async () => {
    await page.getByRole('checkbox').tap()
    await press(page, '提交认证')
    await press(page, '确定')
    await page.getByText('正在审核中，请耐心等待').waitFor()
  }
  await submit()
  play(platform, '小满茶铺', '不通过')
  await page.reload()
  await page.getByText('审核失败 照片不清晰，请重新上传').waitFor()
  // After a refusal the form comes back filled in, so only the bad photo has to be replaced.
  expect(await page.getByPlaceholder('请输入企业联系人').inputValue()).toBe('林小满')
  await photograph(page, '法人身份人像面')
  await submit()
  play(platform, '小满茶铺', '通过')
  const own = platform.rows(certifications).filter(({ bindId }) => bindId === LIN)
  // Matching against a list of one also checks its length: the second attempt must not leave a
  // second certification behind.
  expect(own).toMatchObject([{ state: 2, company: { title: '杭州小满茶铺' } }])

  await follow(page, '/auth/detail/index?settlementId=8501')
  await page.getByText('您还没有商家身份').waitFor()
})

test('沈知行 applies at Lakala where he had stopped, and has his receipts split', async () => {
  const page = await openApp({
    path: `/business/index/index?merchantId=${CHIPS}`,
    signedInAs: SHEN,
  })
  await page.getByText('微芯').first().waitFor()
  await follow(page, '/auth/settleForm/index')
  await press(page, '我准备好了')
  await write(page, '请填写商户简称', '微芯')
  await write(page, '请填写联系人手机号', '13800000005')
  await write(page, '请填写邮箱', 'chips@morvane.test')
  await press(page, '下一步')
  await page.getByRole('radio', { name: '个人' }).tap()
  // He leaves in the middle and the app is loaded anew. Back in the form, one tap must bring him
  // to the later step, with no need to type the name, phone and mail again.
  await follow(page, '/auth/guide/index')
  await page.getByText('了解开店基本流程').waitFor()
  await page.reload()
  await follow(page, '/auth/settleForm/index')
  await press(page, '我准备好了')
  await page.getByText('一般类/百货商店').waitFor()

  await page.getByText('请选择经营地区').tap()
  await press(page, '确认')
  await write(page, '所在详细地址', '科苑南路 3099 号')
  await page.getByText('点击右侧图标获取').tap()
  await page.getByRole('dialog', { name: '选择位置' }).getByRole('button').nth(3).tap()
  await press(page, '确定')
  await photograph(page, '身份证人像面')
  await photograph(page, '身份证国徽面')
  await photograph(page, '点击上传')
  await press(page, '下一步')

  await page.getByText('请选择省').tap()
  await press(page, '广东省')
  await page.getByText('请选择地区').tap()
  await press(page, '深圳市')
  await page.getByText('请选择开户银行').tap()
  await write(page, '输入关键词搜索', '招商银行深圳南山')
  await press(page, '招商银行深圳南山区支行')
  await photograph(page, '拍照上传银行卡信息')
  await write(page, '请输入户主名称', '沈知行')
  await write(page, '请输入预留手机号', '13800000005')
  await picture(page, 'Lakala application')
  await offline(page, '/manage/v3/network/access', () => press(page, '提交审核'))
  await isTold(page, '网络不给力')
  const submit = page.getByRole('button', { name: '提交审核' })
  // Both clicks happen inside one call in the page, closer together than two taps from here could
  // be.
  await submit.evaluate((button: HTMLElement) => [button.click(), button.click()])
  await page.getByText('支付宝商家认证').first().waitFor()
  const filed = platform.rows(payChannels).filter(({ merchantId }) => merchantId === CHIPS)
  // One lost answer and two clicks later, exactly one application may exist for this shop.
  expect(filed).toMatchObject([{ settleStatus: 0 }])

  play(platform, '微芯', '通过')
  // The id comes from the filed row, since the platform gives it out during the test.
  await follow(page, `/auth/detail/index?settlementId=${filed[0]!.settlementId}`)
  await page.getByText('0.6%').waitFor()
  await press(page, '开通分账')
  await write(page, '请填写联系电话', '13800000005')
  await photograph(page, '点击上传')
  await press(page, '提交')
  await page.getByText('0.6%').waitFor()
  expect(platform.rows(splitApplications)).toMatchObject([{ splitLowestRatio: 70, state: 0 }])
})

test('周启明 sends better pictures to Huifu, and the rest is as it was', async () => {
  const page = await openApp({ path: '/auth/detail/index?settlementId=8501', signedInAs: ZHOU })
  const [application] = platform.rows(huifuApplications)
  // A deep copy, because the row itself changes when the form is sent; compared with itself it
  // would prove nothing.
  const { merchantResident, merchantSettlement } = structuredClone(application!)
  // The reason for the refusal is left out of the comparison, as it need not outlast the new
  // pictures.
  const { picAuditDesc, ...rest } = merchantSettlement
  await press(page, '修改信息')
  await page.getByText(`图片审核失败,${picAuditDesc}`).waitFor()
  expect(await page.getByPlaceholder('请填写商户简称').isDisabled()).toBe(true)
  await photograph(page, '门头照片')
  await picture(page, 'Huifu application')
  await page.getByText('入驻信息').tap()
  await press(page, '确定修改并提交')
  await press(page, '确定')
  await page.getByText('您的申请已提交').waitFor()
  // Everything else has to be unchanged. In the expected settlement the later picStatus replaces
  // the one spread in from the copy.
  expect(application).toMatchObject({
    merchantResident,
    merchantSettlement: { ...rest, picStatus: 'I' },
  })
  play(platform, '图片', '通过')
  await press(page, '查看详情')
  await page.getByText(/审核通过,支付认证已完成/).waitFor()
})
