/*
 * Checks the rules that read dates and find gaps in a certification, then takes one application on
 * the page from its refusal to its passing. The walk edits the stored row, opens the page again on
 * the same platform, and passes the new papers with `play`.
 */
import { expect, test } from 'vitest'
import { certifications } from '@server/tables/store/certifications'
import { dateText } from '@/rules/dates'
import {
  certificationProblem,
  certificationForm,
  certificationRecord,
  validDay,
} from '@/rules/store/certification'
import { answer, openApp, sees, tap, toast, type } from '../support/app'
import { play } from '../support/backstage'

test('what papers say, and what is missing first', () => {
  const papers = ['2020年1月5日', '长期', '无', 'x', '', undefined]
  const days = papers.map((text) => validDay(text, '2021-03-01'))
  // A readable date is padded to `2020-01-05`. Four texts without a date, the empty one among
  // them, count as unlimited, and only `undefined` takes the day given as second argument.
  expect(days).toEqual(['2020-01-05', ...Array(4).fill('2099-12-31'), '2021-03-01'])
  const form = certificationForm({ type: 1, user: { name: '林小满' } })
  expect(certificationProblem(form)).toBe('请上传身份证人像面')
  expect(certificationProblem(certificationForm())).toBe('请上传营业执照图片')
  // The ids of what is already filed must survive, or the record would no longer point to it.
  const known = { id: 7, user: { id: 8 }, company: { id: 9 } }
  expect(certificationRecord(form, known)).toMatchObject({
    id: 7,
    user: { id: 8 },
    company: { id: 9 },
  })
})

test('周启明 reads why he was refused, sends better papers and passes', async () => {
  const platform = await openApp({ route: '/auth/personal/index', user: 1002 })
  const own = () =>
    platform
      .rows(certifications)
      .find(({ bindType, bindId }) => bindType === 1000 && bindId === 1002)!
  Object.assign(own(), {
    failedMsg: '照片不清晰',
    user: {
      name: '',
      idNumber: '',
      frontUri: 'a.png',
      backUri: 'b.png',
      start: '2018-06-12',
      end: '2099-12-31',
    },
  })
  await openApp({ route: '/auth/personal/index', user: 1002, platform })
  await sees('审核失败 照片不清晰')
  await sees('长期')
  await tap('证件有效期(至)')
  // Confirming the picker untouched gives today, in place of the unlimited date shown before.
  await tap('确认')
  await sees(`证件有效期(至)${dateText(Date.now()).slice(0, 10)}`)
  // A submission names one gap at a time: first the name, then the agreement.
  await tap('提交认证')
  expect(toast()).toBe('请填写真实姓名')
  await type('请填写您的真实姓名', '周启明')
  await tap('提交认证')
  expect(toast()).toBe('请阅读并同意认证协议')
  await tap('同意并认可认证协议')
  await tap('提交认证')
  await answer('confirm')
  await sees('正在审核中，请耐心等待')
  play(platform, '周启明', '通过')
  expect(own()).toMatchObject({ state: 2, user: { name: '周启明' } })
})
