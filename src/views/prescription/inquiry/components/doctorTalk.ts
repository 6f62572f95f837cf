import { computed } from 'vue'
import { useAction } from '@/composables/action'
import { useKept } from '@/composables/kept'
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
import { showToast } from '@/kit/dialogs'
import { onUnload, thisPage } from '@/kit/page'
import { isOn } from '@/rules/loose'
import type { Consultation } from '@/utils/consultation'
import { chatUrl, report } from '@/utils/request'

/** Not for the patient's eyes: the doctor's side looks for his order anew. */
const REFRESH = '__refresh__'
/** The doctor has ended the talk. */
export const END = '__end__'
/** So long after a history that didn't come it is asked for again. */
const SOON = 3000
/** More than a talk has: after a reload of the browser nothing of it is missing. */
const HISTORY = 100

export const talkFields = () => ({
  /** What was said to the doctor and by him, oldest first. */
  messages: [] as ChatMessage[],
  text: '',
})

/** The talk with a doctor through the chat service; `hear` gets what he has said since. */
export function useDoctorTalk(
  data: ReturnType<typeof talkFields>,
  consultation: Consultation | undefined,
  hear: (messages: ChatMessage[]) => void,
) {
  const page = thisPage()
  useKept(data, ['text'])
  const talk = consultation?.talk
  const conversation = `C2C${talk?.comunicationid}`
  const tellDoctor = (text: string) =>
    sendChatText(consultation!.doctor.uuid, text, talk!.comunicationid)

  const said = computed(() => [
    ...(talk?.msg ?? []).map(({ isMember, msg }) => ({ isOwn: isOn(isMember), text: msg })),
    ...data.messages.map((message) =>
      message.text === END ? { ...message, text: '医生端结束在线问诊！' } : message,
    ),
  ])

  let stopListening: (() => void)[] = []
  function listen(): void {
    useChatService(chatUrl, talk!.sdkAppID)
    stopListening = [onChat('ready', greet), onChat('messages', receive)]
  }
  onUnload(() => stopListening.forEach((stop) => stop()))

  /** Answers whether there is a line to the doctor, or nobody who needs it any more. */
  async function connect(): Promise<boolean> {
    const { identifier, userSig } = talk!
    await logOutOfChat()
    return page.isClosed || (await logInToChat(identifier, userSig)) !== 'failed' || page.isClosed
  }

  /** The line stands: the doctor hears that his patient is there. */
  const greet = () =>
    page.after(1000, () => {
      void tellDoctor(REFRESH)
      void catchUp()
    })

  async function catchUp(): Promise<void> {
    const messages = await chatHistory(conversation, HISTORY)
    if (messages) receive(messages)
    else page.after(SOON, catchUp)
  }

  function receive(messages: ChatMessage[]): void {
    if (page.isClosed) return
    const fresh = keep(messages).filter(({ isOwn }) => !isOwn)
    if (!fresh.length) return
    void markChatRead(conversation)
    hear(fresh)
  }

  /** Each message once and in its order, however often and on whichever way it comes. */
  function keep(messages: ChatMessage[]): ChatMessage[] {
    const known = new Set(data.messages.map(({ id }) => id))
    const fresh = messages.filter(
      (message) =>
        message.conversation === conversation && message.text !== REFRESH && !known.has(message.id),
    )
    data.messages = [...data.messages, ...fresh].toSorted((a, b) => a.id - b.id)
    return fresh
  }

  const { run: say, busy } = useAction(async () => {
    const text = data.text.trim()
    if (!text) return showToast('请输入内容', { duration: 1000 })
    const message = await tellDoctor(text)
    if (!message) return showToast('消息没有发出去，请重试')
    keep([message])
    data.text = ''
    void report('/api/userDrugPeople/setCommunication', {
      communicationId: talk!.comunicationid,
      content: text,
      orderId: consultation!.orderId,
    })
  })

  return { said, listen, connect, say, busy }
}
