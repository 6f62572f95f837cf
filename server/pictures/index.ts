import { banner } from './banners'
import { toneOf } from './colours'
import { isDrawn, item, sheet } from './draw'
import { named } from './marks'
import { article, avatar, logo, store } from './places'
import { productShot, thing } from './products'

/** Default portraits and pictures that the app names itself. */
const standIns: Record<string, () => string> = {
  userimg: () => avatar('guest'),
  ty_gw_pic: () => avatar('su'),
  vellmoor_zx_pic: () => avatar('chen'),
  zhuanshu_img: () => avatar('doctor'),
  pro_pic: () => productShot('wrapped-gift'),
  md_logo: () => logo('11'),
  'merchant-logo': () => logo('11'),
}

const icon = (name: string) =>
  sheet(
    240,
    240,
    `<rect width="240" height="240" rx="72" fill="${toneOf(name).light}"/>${isDrawn(name) ? item(name, 120, 120, 168) : `<g transform="translate(120 212) scale(.76)">${thing(name).drawn}</g>`}`,
  )

const folders: Record<string, (name: string) => string> = {
  product: productShot,
  store,
  article,
  avatar,
  logo,
  icon,
}

/** The picture for a path below the picture folder, without its ending; each path has one. */
export function picture(path: string): string {
  const [folder = '', ...rest] = path.split('/')
  const name = rest.at(-1) ?? folder
  if (folder === 'banner') return banner(rest.join('/'))
  if (folders[folder]) return folders[folder](name)
  return (named[name] ?? standIns[name] ?? (() => productShot(name)))()
}
