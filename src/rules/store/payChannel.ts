/*
 * Puts a channel's payment codes into readable words, leaving out unknown codes.
 */
import { sceneKinds } from './payScenes'

export const REAL_NAME_NOTE =
  '用户需要完成支付宝与微信的商户这两种支付工具的认证，如果只完成一种支付方式的认证，有可能会导致订单收益在提现时无法及时顺利的完成'

/**
 * wx_lite must follow the spread, so that its shorter name replaces the title from sceneKinds.
 */
const names: Record<string, string> = {
  ...Object.fromEntries(sceneKinds.map(({ key, title }) => [key, title])),
  wx_lite: '微信小程序',
}

/** What a channel takes payments by. */
export const paySceneText = (codes: string[] | null | undefined): string =>
  (codes ?? []).flatMap((code) => names[code] ?? []).join('、')
