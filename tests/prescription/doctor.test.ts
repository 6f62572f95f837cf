/*
 * Takes an order through an online consultation: the questions beforehand, the handing over to a
 * doctor, the talk and its end. The first test answers the questions on the page, while handOver
 * and beginTalk skip them by posting a ready consultation. The platform is made anew for each test
 * and its clock runs ahead by later, so waiting time can pass at once. The doctor's side is acted
 * through play, and results are read from the screen, the platform's rows and the consultation
 * that was kept.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { chatMessages } from '@server/tables/chat'
import { consultations } from '@server/tables/prescription/consultations'
import { doctors } from '@server/tables/prescription/doctors'
import { reLaunch, topPage } from '@/kit/pages'
import { endOfTalk } from '@/rules/prescription/outcome'
import { consultationOf, keepConsultation } from '@/utils/consultation'
import { leaveAccount, postRequest } from '@/utils/request'
import { play } from '../support/backstage'
import {
  answer,
  connect,
  cutOff,
  dialog,
  fault,
  loadAnew,
  openApp,
  route,
  seen,
  sees,
  settled,
  tap,
  type,
} from '../support/app'
import { ordersNow } from '../support/orders'

const ORDER = 5029
const LATE = { timeout: 6000 }

let platform: Platform
let later = 0
beforeEach(() => {
  later = 0
  platform = createPlatform({ now: () => Date.now() + later })
})

const order = (id = ORDER) => ordersNow(platform).find((each) => each.id === id)!
const handedOn = () => ({
  orderId: ORDER,
  uId: 2804,
  diagnosis: [{ name: '急性咽炎', id: '', active: true }],
  txtdrugs: [{ drugName: '阿莫西林胶囊', number: 1, unit: '盒', spec: '24粒' }],
  doctor: platform.rows(doctors)[0]!,
})

/** Presses an answer as soon as it can be given. */
const press = async (text: string) => {
  // expect.fail throws, so waitFor looks again until a footer button with this text is enabled and
  // not marked aria-disabled.
  const button = await vi.waitFor(() => {
    const buttons = [
      ...document.querySelectorAll<HTMLButtonElement>('footer button:enabled:not([aria-disabled])'),
    ]
    return buttons.find(({ textContent }) => textContent?.trim() === text) ?? expect.fail(text)
  }, LATE)
  button.click()
  await settled()
}

test('each answer belongs to its question; what was not sent is sent again, once', async () => {
  await openApp({ route: '/pages/index/index', user: 1003, platform })
  keepConsultation(handedOn())
  reLaunch('/prescription/dialogue/index', { orderId: ORDER })
  await sees(/苏雨晴，女，\d\d岁， 我的病情是：急性咽炎.*药物过敏情况：未知.*阿莫西林胶囊1盒24粒/)
  await press('否')
  // This tap follows 否 without waiting for a question that can be answered, and it must not count:
  // the notice about returning patients comes up, and the question about the medicine does not.
  await tap('是，我确定')
  await vi.waitFor(() => expect(dialog()?.content).toContain('仅适合复诊患者'))
  await answer('confirm')
  expect(seen()).not.toContain('您确定使用过')
  await press('是，我确定')
  await sees('您确定使用过阿莫西林胶囊')
  await press('是，我确定')
  await press('是')
  await sees('输入过敏药品')
  await type('输入过敏药品', '青霉素')
  // The typed drug must outlive the reload, since it is confirmed afterwards and turns up as the
  // allergy in the consultation below.
  await loadAnew()
  await tap('确认')
  await sees('请问有无肝、肾功能异常？')
  // The hand-over can't get through, so the order stays in state 20 until the answers are
  // submitted again.
  cutOff('/api/userDrugPeople/simple')
  await press('没有')
  connect(platform)
  expect(order().state).toBe(20)
  await press('重新提交')
  await vi.waitFor(() => expect(route()).toBe('prescription/inquiry/index'), LATE)
  const [consultation] = platform.rows(consultations)
  expect(consultation).toMatchObject({ orderId: ORDER, state: 4, said: { allergy: '青霉素' } })
  // The conversation is stored as JSON text and has to be parsed before its entries can be
  // counted.
  expect(JSON.parse(consultation!.said.chats!)).toHaveLength(11)
  expect(order().state).toBe(21)
}, 30_000)

function handOver() {
  const said = { ...handedOn(), peopleId: 2804, doctorId: 3301, chats: [], state: 4 }
  // The endpoint takes the whole consultation as JSON text inside one field.
  const from = JSON.stringify(said)
  return postRequest<Record<string, string>>('/api/userDrugPeople/simple', { from })
}

test('whoever hears late that the doctor has his order gets into the talk, though it is over', async () => {
  await openApp({ user: 1003, platform })
  // The request is carried out but its reply is lost, so the doctor can finish before the patient
  // asks again. The second request must still lead to the same talk.
  fault(platform, { path: '/api/userDrugPeople/simple', kind: 'lost', times: 1 })
  await handOver()
  play(platform, `订单${ORDER}`, '开方')
  const { talk } = platform.rows(consultations)[0]!
  expect(await handOver()).toMatchObject({ ok: true, data: { comunicationid: talk!.id } })
})

/** The doctor has the order; its patient opens the talk. */
async function beginTalk() {
  await openApp({ route: '/pages/index/index', user: 1003, platform })
  const reply = await handOver()
  if (!reply.ok) throw new Error('refused')
  const { comunicationid, sdkAppID, userSig } = reply.data
  const said = { isMember: '1', msg: '我是苏雨晴', type: 'TIMTextElem', flow: 'out' } as const
  const talk = { comunicationid, sdkAppID, userSig, identifier: 'patient-1003', msg: [said] }
  // Kept before the page opens, because the address gives it just the order's id and without a
  // kept consultation it gives way to the order page.
  keepConsultation({ ...handedOn(), talk } as Parameters<typeof keepConsultation>[0])
  reLaunch('/prescription/inquiry/index', { orderId: ORDER })
  await settled()
}

test('patient and doctor talk; a reload loses nothing, and a refusal reads like one', async () => {
  await beginTalk()
  await sees(/我是苏雨晴.*您前面还有3人在排队中/)
  // Ten seconds pass on the platform's clock, which brings on the doctor's first question.
  later = 10_000
  await vi.waitFor(() => sees('这次不舒服有多久了'), LATE)
  play(platform, `订单${ORDER}`, '回复')
  await vi.waitFor(() => sees('我在看您的资料'), LATE)

  // The answer to a text is lost: it was said once all the same.
  await type('请输入内容', '三天了')
  await loadAnew()
  const answering = globalThis.fetch
  // The platform has dealt with the text by the time its reply is thrown away. The sender sees a
  // failure and sends again, and the count of one below shows that the repeat is not stored twice.
  vi.stubGlobal('fetch', async (address: string, options?: RequestInit) => {
    const reply = await answering(address, options)
    return address.includes('/chat/send') ? Promise.reject(new TypeError('offline')) : reply
  })
  await tap('发送')
  connect(platform)
  await tap('发送')
  await sees('三天了')
  expect(platform.rows(chatMessages).filter(({ text }) => text === '三天了')).toHaveLength(1)

  reLaunch('/mine/orderDet/orderDet', { id: ORDER })
  await tap('继续问诊')
  // Opened again from the order, the talk shows its earlier messages in the order they were said.
  await vi.waitFor(() => sees(/我是苏雨晴.*多久了.*我在看您的资料.*三天了/), LATE)
  expect(seen()).not.toContain('__refresh__')
  play(platform, `订单${ORDER}`, '拒绝开方')
  await vi.waitFor(() => expect(dialog()).toBeTruthy(), LATE)
  expect(dialog()!.content).toBe('因症状与所购药品不符，开方失败，请重新开方')
  expect(seen()).toMatch(/抱歉，这次不能为您开方.*医生端结束在线问诊！/)
  await answer('confirm')
  await vi.waitFor(() => expect(route()).toBe('mine/orderDet/orderDet'))
  // Once the refusal is confirmed, the consultation is no longer kept.
  expect(consultationOf(ORDER)).toBeUndefined()
}, 40_000)

test('whoever signs out leaves nothing of his illness behind; without it the page gives way', async () => {
  await beginTalk()
  leaveAccount()
  expect(consultationOf(ORDER)).toBeUndefined()
  // The order's id is in the address, but the consultation that belongs to it went with the
  // sign-out.
  await openApp({ route: `/prescription/inquiry/index?orderId=${ORDER}`, user: 1003, platform })
  await vi.waitFor(() => expect(topPage()!.route).toBe('mine/orderDet/orderDet'))
})

// No order at all reads like state 21. States 25 and 3 count as prescribed and 27 as refused,
// while 8 and 41 get the general ending.
test.each([
  [undefined, '处方稍后就会开出来'],
  [21, '处方稍后就会开出来'],
  [25, '您的订单开方成功！'],
  [3, '您的订单开方成功！'],
  [27, '处方审核失败，请重新开方'],
  [8, '医生在线问诊结束，请关注您的订单！'],
  [41, '医生在线问诊结束，请关注您的订单！'],
])('an order in state %s ends the talk with its own words', (state, text) => {
  expect(endOfTalk(state ? { state } : undefined)).toContain(text)
})
