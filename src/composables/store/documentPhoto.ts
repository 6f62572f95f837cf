import { showToast } from '@/kit/dialogs'
import type { Papers } from '@/rules/store/papers'
import { useRequest } from '../request'
import { uploadPictures } from '../upload'

type Reading = Record<string, { words?: string } | undefined> | null
interface BankCard {
  bank_card_number?: string
  bank_name?: string
}

/** What was read off a photo; where nothing can be, the user is told. */
export function readable(words: Papers | null | undefined): Papers | undefined {
  if (words === null) showToast('证件识别失败，请重新上传')
  return words ?? undefined
}

/** Photographs documents and has the platform read them, so that a form fills itself. */
export function useDocumentPhoto() {
  const { getRequest } = useRequest()

  /** Runs a reading under its notice; a call that failed answers nothing, an unreadable photo `null`. */
  async function read<T>(path: string, query: Record<string, string>, notice: string) {
    const reply = await getRequest<T>(path, query, notice)
    return reply.ok ? reply.data : undefined
  }

  async function readWords(path: string, query: Record<string, string>, notice = '证件识别中') {
    const answer = await read<{ words_result?: Reading } | null>(path, query, notice)
    if (answer === undefined) return undefined
    if (!answer?.words_result) return null
    const fields = Object.entries(answer.words_result)
    return Object.fromEntries(
      fields.flatMap(([name, field]) => (field?.words === undefined ? [] : [[name, field.words]])),
    ) as Papers
  }

  return {
    /** Lets the user take one photo and uploads it. */
    takePhoto: async (): Promise<string | undefined> => (await uploadPictures())[0],
    /** Side 1 shows the holder, side 2 how long the card is good. */
    readIdCard: (imgUrl: string, side: 1 | 2) =>
      readWords('/baiduAI/ocrIdcard', { imgUrl, idCardDide: side === 1 ? 'front' : 'back' }),
    readLicence: (imgUrl: string, notice?: string) =>
      readWords('/baiduAI/ocrBusinessLicense', { imgUrl }, notice),
    async readBankCard(imgUrl: string, notice = '识别中') {
      const answer = await read<{ result?: BankCard } | null>('/baiduAI/bank', { imgUrl }, notice)
      return answer?.result
    },
  }
}
