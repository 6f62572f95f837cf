/*
 * Answers recognitions of identity cards, business licences and bank cards with made-up or known
 * data. All three routes go through read, which first demands that the photo was uploaded and then
 * builds the answer, unless the shared flag isBlurred makes it null. The backstage role flips that
 * flag.
 */
import { same } from '@/rules/loose'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { companies } from '../../tables/account/companies'
import { certifications } from '../../tables/store/certifications'
import { firstKept } from '../../steps/store/signing'
import { uploads } from '../../tables/uploads'

/**
 * Nobody can read photos here: a recognition answers what fits its caller, in the spellings of real
 * documents. The next photo can be made unreadable on the backstage page.
 */
let isBlurred = false

function read<T>(call: Call, answer: () => T): T | null {
  // Takes the upload's id out of the address: '/static/upload/ab-1.jpg' gives 'ab-1'.
  const [, id] = /\/static\/upload\/([\w-]+)\.\w+$/.exec(call.text('imgUrl')) ?? []
  if (!call.rows(uploads).some((upload) => same(upload.id, id))) refuse('图片不存在，请重新上传')
  if (!isBlurred) return answer()
  // The flag is spent by one read. It is checked after the upload, so a refused photo doesn't use
  // it up.
  isBlurred = false
  return null
}

/**
 * Wraps every value: { 法人: 'x' } becomes { words_result: { 法人: { words: 'x' } } }.
 */
const wordsOf = (fields: Record<string, string>) => ({
  words_result: Object.fromEntries(
    Object.entries(fields).map(([name, words]) => [name, { words }]),
  ),
})

export default area(({ get, platform }) => {
  get('/baiduAI/ocrIdcard', (call) =>
    read(call, () => {
      const { realName, nickName, cardNo } = call.user
      return call.data.idCardDide === 'back'
        ? wordsOf({ 签发日期: '20180612', 失效日期: '长期' })
        : wordsOf({
            姓名: realName || nickName || '',
            公民身份号码: cardNo || '330106199003072417',
          })
    }),
  )

  get('/baiduAI/ocrBusinessLicense', (call) =>
    read(call, () => {
      const { user, rows } = call
      // The caller's own company comes first, then the company certified for his first store, then
      // an invented one. Title and number fall back separately.
      const own = call.own(companies)[0]
      const store = firstKept(call, user)?.id
      const ofStore = rows(certifications).find(
        ({ bindType, bindId }) => bindType === 1001 && bindId === store,
      )?.company
      const name = user.realName || user.nickName || ''
      return wordsOf({
        单位名称: own?.title ?? ofStore?.title ?? `杭州${name}商贸有限公司`,
        社会信用代码: own?.licenseNumber ?? ofStore?.creditCode ?? '91330106MA2KXY7T4B',
        法人: name,
        地址: '浙江省杭州市西湖区文三路 90 号',
        经营范围: '食品销售；日用百货销售；包装材料及制品销售',
        有效期起始日期: '2020年1月5日',
        有效期: '长期',
        核准日期: '2020年1月5日',
      })
    }),
  )

  get('/baiduAI/bank', (call) =>
    read(call, () => ({
      result: { bank_card_number: '6222 0212 0200 1234 567', bank_name: '中国工商银行' },
    })),
  )

  platform.roles.push({
    title: '证件识别',
    // Built anew on each call, so the text follows the flag after a switch.
    rows: () => [
      {
        text: isBlurred ? '下一张照片认不出来' : '下一张照片能认出来',
        steps: { 换一种: () => void (isBlurred = !isBlurred) },
      },
    ],
  })
})
