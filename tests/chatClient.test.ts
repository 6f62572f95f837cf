/*
 * The chat client talks to a platform that lives in the same process, so the tests can speak for
 * the doctor on the server and listen as the patient. Login with a signature comes first; after it
 * the client reports that it is ready and hands over messages in batches. The second test cuts the
 * line in the middle and compares what was heard, the history and the read marks.
 */
import { waitFor } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { CHAT_APPLICATION, chatMessages, say, signChatUser } from '@server/tables/chat'
import {
  chatHistory,
  logInToChat,
  logOutOfChat,
  markChatRead,
  onChat,
  sendChatText,
  useChatService,
  type ChatMessage,
} from '@/kit/chatClient'
import { chatUrl } from '@/utils/request'
import { connect, cutOff } from './support/app'

let platform: Platform
// The returned function is run by vitest after each test, so no login is carried over to the next
// one.
beforeEach(async () => {
  platform = createPlatform()
  connect(platform)
  useChatService(chatUrl, CHAT_APPLICATION)
  return logOutOfChat
})

const doctor = (text: string, to = 'patient') =>
  say(platform, { from: 'doctor', to, talk: '7', text })

test('only a signature of his own lets somebody in, once', async () => {
  const signature = signChatUser(platform, 'patient')
  // The signature was made for patient, so it is refused under another name, and nothing can be
  // sent until a login succeeds.
  expect(await logInToChat('other', signature)).toBe('failed')
  expect(await sendChatText('doctor', '您好')).toBeUndefined()
  expect(await logInToChat('patient', signature)).toBe('done')
  expect(await logInToChat('patient', signature)).toBe('repeated')
})

test('a talk is one conversation on both sides; what came while the line was cut comes once', async () => {
  const heard: ChatMessage[] = []
  const ready = vi.fn<() => void>()
  const off = [onChat('ready', ready), onChat('messages', (batch) => heard.push(...batch))]
  doctor('从前')
  await logInToChat('patient', signChatUser(platform, 'patient'))
  await vi.waitFor(() => expect(ready).toHaveBeenCalledOnce())
  expect(await sendChatText('doctor', '头疼', '7')).toMatchObject({ isOwn: true, text: '头疼' })

  cutOff()
  doctor('给别人', 'somebody')
  doctor('多久了')
  say(platform, { from: 'doctor', to: 'patient', talk: '7', voice: '/static/sound/a_3.wav' })
  // This waits in real time with the line cut, to show that nothing is handed over before the
  // connection is back.
  await new Promise((resolve) => setTimeout(resolve, 1600))
  expect(heard).toEqual([])
  connect(platform)
  // The list must hold exactly these two: neither the message to somebody else, nor his own, nor a
  // second copy.
  await waitFor(() => expect(heard.map(({ kind }) => kind)).toEqual(['text', 'voice']))

  // The talk holds four messages by now. A history of three drops the oldest, 从前, and runs from
  // old to new.
  const history = await chatHistory('C2C7', 3)
  expect(history?.map(({ text, isOwn }) => [text, isOwn])).toEqual([
    ['头疼', true],
    ['多久了', false],
    [undefined, false],
  ])
  await markChatRead('C2C7')
  // The count covers the whole table. Marking his own message in the talk as well would make it
  // four.
  expect(platform.rows(chatMessages).filter(({ isRead }) => isRead)).toHaveLength(3)
  for (const take of off) take()
})
