import { ref } from 'vue'
import { useAction } from '../action'
import { useRequest } from '../request'

interface Code {
  /** The page that it opens, and the text that this page reads. */
  page: string
  scene: object
}

/**
 * The code that a user shows to others: `<ShareCode v-model="codeImage" />`. Where `code` answers nothing,
 * its user has been told why there is none.
 */
export function useShareCode(
  path: '/api/program/codev' | '/api/program/myCode',
  code: () => Code | Promise<Code | undefined>,
) {
  const { getRequest } = useRequest()
  const codeImage = ref('')

  const { run: getCode } = useAction(async () => {
    const made = await code()
    if (!made) return
    const { page, scene } = made
    const reply = await getRequest<string>(path, { page, scene: JSON.stringify(scene) }, '生成中')
    if (reply.ok) codeImage.value = reply.data
  })
  return { codeImage, getCode }
}
