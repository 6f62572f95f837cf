import { ref } from 'vue'
import { useAction } from '../action'
import { useRequest } from '../request'

interface Code {
  /** The page that it opens, and the text that this page reads. */
  page: string
  scene: object
}

/** The code that a user shows to others: `<ShareCode v-model="codeImage" />`. */
export function useShareCode(path: '/api/program/codev' | '/api/program/myCode', code: () => Code) {
  const { getRequest } = useRequest()
  const codeImage = ref('')

  const { run: getCode } = useAction(async () => {
    const { page, scene } = code()
    const reply = await getRequest<string>(path, { page, scene: JSON.stringify(scene) }, '生成中')
    if (reply.ok) codeImage.value = reply.data
  })
  return { codeImage, getCode }
}
