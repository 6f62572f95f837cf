import { tap, type } from './app'

/** Somebody signs in where he has been asked to. */
export async function signsIn(mobile: string): Promise<void> {
  await type('请输入手机号码', mobile)
  await type('请输入短信验证码', '246810')
  await tap(/^已阅读并同意/)
  await tap('登录', 1)
}
