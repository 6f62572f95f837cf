import { ref } from 'vue'
import { showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import { type Data } from '@/utils/request'
import { isMobile } from '@/utils/util'
import { aloud } from '../action'
import { useRequest } from '../request'

const PAUSE = 60

/**
 * The button that has a code sent by SMS: off from the tap on, then for a minute. `path` sends the
 * code, `invalidNumber` is said of a number that cannot be one, `fields` are those that the path wants.
 */
export function useSmsCode(
  path: string,
  invalidNumber = '请输入11位有效手机号',
  fields: (mobile: string) => Data = (mobile) => ({ mobile }),
) {
  const page = thisPage()
  const { postRequest } = useRequest()
  const isGetCodeDisabled = ref(false)
  const sendMsg = ref('获取验证码')

  async function getCode(mobile: string): Promise<void> {
    if (isGetCodeDisabled.value) return
    if (!mobile) return void showToast('请输入手机号')
    if (!isMobile(mobile)) return void showToast(invalidNumber)
    isGetCodeDisabled.value = true
    const reply = await aloud(() => postRequest(path, fields(mobile), true))
    if (!reply.ok) {
      isGetCodeDisabled.value = false
      return
    }
    showToast('验证码获取成功')
    countDown()
  }

  // By the clock: while the user reads the message in another app, timers stand still.
  function countDown(): void {
    const end = Date.now() + PAUSE * 1000
    const stop = page.every(1000, () => {
      const left = Math.round((end - Date.now()) / 1000)
      sendMsg.value = left > 0 ? `${left}秒后再获取` : '获取验证码'
      if (left > 0) return
      isGetCodeDisabled.value = false
      stop()
    })
  }

  return { getCode, isGetCodeDisabled, sendMsg }
}
