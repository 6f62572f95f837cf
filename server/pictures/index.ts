/*
 * Finds the drawing function for a path and calls it with the last part as the name. Banners are
 * handled first, then the known folders, then the drawings in `named`, and whatever is left
 * becomes a product shot.
 */
import { banner } from './banners'
import { code } from './code'
import { toneOf } from './colours'
import { isDrawn, item, sheet } from './draw'
import { named } from './named'
import { article, avatar, licence, logo, poster, store } from './places'
import { productShot, thing } from './products'
import { choiceOf } from '../lines'

/**
 * A name outside the icon set goes to `thing`, whose drawing is placed from a point near the lower
 * edge instead of the middle.
 */
const icon = (name: string) =>
  sheet(
    240,
    240,
    `<rect width="240" height="240" rx="72" fill="${toneOf(name).light}"/>${isDrawn(name) ? item(name, 120, 120, 168) : `<g transform="translate(120 212) scale(.76)">${thing(name).drawn}</g>`}`,
  )

const folders: Record<string, (name: string) => string> = {
  code,
  product: productShot,
  store,
  article,
  poster,
  avatar,
  licence,
  // A drawing in `named` wins over the logo made from the merchant's name.
  logo: (name) => choiceOf(named, name)?.() ?? logo(name),
  icon,
}

/** The picture for a path below the picture folder, without its ending; each path has one. */
export function picture(path: string): string {
  const [folder = '', ...rest] = path.split('/')
  const name = rest.at(-1) ?? folder
  if (folder === 'banner') return banner(rest.join('/'))
  // Without a slash there is no folder: "store" alone is looked up in `named` and does not call
  // the function for stores.
  const draw = rest.length ? choiceOf(folders, folder) : undefined
  if (draw) return draw(name)
  return choiceOf(named, name)?.() ?? productShot(name)
}
