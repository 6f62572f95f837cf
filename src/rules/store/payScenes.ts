import { readJson } from '../loose'

/** What a merchant takes payments by; some ways want to know his account there. */
export interface SceneKind {
  key: string
  title: string
  /** What is asked for, as its empty field says it. */
  appid?: string
  path?: string
}

export const sceneKinds: SceneKind[] = [
  { key: 'wx_lite', title: '微信小程序支付', appid: '请填写微信小程序appid' },
  {
    key: 'wx_pub',
    title: '微信公众号支付',
    appid: '请填写微信公众号appid',
    path: '请填写微信公众号授权目录',
  },
  { key: 'wx_scan', title: '微信扫码支付' },
  { key: 'alipay', title: '支付宝APP支付' },
  { key: 'alipay_wap', title: '支付宝H5支付' },
  { key: 'alipay_lite', title: '支付宝小程序支付' },
  { key: 'alipay_qr', title: '支付宝扫码支付' },
]

export interface Scene {
  key: string
  active: boolean
  appid: string
  path: string
}

type Chosen = Record<string, '' | Partial<Pick<Scene, 'appid' | 'path'>> | null>

/** These ways as a record has them chosen. */
export function scenesIn(text: string | undefined, kinds = sceneKinds): Scene[] {
  const chosen = readJson<Chosen>(text, {})
  return kinds.map(({ key }) => {
    const { appid, path } = chosen[key] || {}
    return { key, active: key in chosen, appid: appid ?? '', path: path ?? '' }
  })
}

/** The chosen ways as a record has them; those that were not on offer stay as they are in `former`. */
export function sceneText(scenes: Scene[], former?: string): string {
  const chosen = Object.fromEntries(
    scenes
      .filter(({ active }) => active)
      .map(({ key, appid, path }) => {
        const details = { ...(appid && { appid }), ...(path && { path }) }
        return [key, appid || path ? details : '']
      }),
  )
  const isLeftOut = (key: string) => !(key in chosen) && scenes.some((scene) => scene.key === key)
  const all = Object.entries({ ...readJson<Chosen>(former, {}), ...chosen })
  return JSON.stringify(Object.fromEntries(all.filter(([key]) => !isLeftOut(key))))
}

export function sceneProblem(scenes: Scene[]): string | undefined {
  const lacks = (key: string, field: 'appid' | 'path') =>
    scenes.some((scene) => scene.key === key && scene.active && !scene[field])
  if (lacks('wx_lite', 'appid')) return '请填写微信小程序appid'
  if (lacks('wx_pub', 'appid')) return '请填写微信公众号appid'
  return lacks('wx_pub', 'path') ? '请填写微信公众号支付授权目录' : undefined
}
