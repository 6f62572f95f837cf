import { hash, tones, toneOf, type Tone, type Tones } from './colours'
import { blend, isDrawn, item, moved, shadow, sheet } from './draw'
import { vessels } from './vessels'

/**
 * A product's picture is named by what it shows, joined by "_": a packaging with its emblem and
 * print ("tin_herb_jade_龙井") or an object of its own ("teapot_sky"), the tones, and a number for
 * another view of the same thing.
 */
export interface Thing {
  tones: Tones
  view: number
  /** The object, 200 wide and 240 high, its foot in the middle of the lower edge at 0, 0. */
  drawn: string
}

export function thing(name: string): Thing {
  const parts = name.split('_')
  const vessel = parts.find((part) => Object.hasOwn(vessels, part))
  const tone = parts.find((part): part is Tone => Object.hasOwn(tones, part))
  // A number is a view, though the icon set draws digits too.
  const icon = parts.find(
    (part) => part !== vessel && part !== tone && !/^\d+$/.test(part) && isDrawn(part),
  )
  const text = parts.find((part) => /[^\x20-\x7e]/.test(part)) ?? ''
  const chosen = tone ? tones[tone] : toneOf(name.replace(/_\d+$/, ''))
  const picture = icon ?? wares[hash(name) % wares.length]!
  return {
    tones: chosen,
    view: Number(parts.findLast((part) => /^\d+$/.test(part)) ?? 1),
    drawn: vessel
      ? moved(-100, -240, 1, vessels[vessel]!(chosen, picture, text))
      : item(picture, 0, -104, 224),
  }
}

/** What a name that means nothing shows. */
const wares = ['wrapped-gift', 'teapot', 'honey-pot', 'shopping-bags', 'package', 'candle', 'books']

const SIDE = 750

export function productShot(name: string): string {
  const { tones, view, drawn } = thing(name)
  return sheet(
    SIDE,
    SIDE,
    ground(tones, view) + arrangements[(view - 1) % arrangements.length]!(drawn),
  )
}

/** A lit wall and a table before it; every view has its own. */
function ground({ light, soft, mid }: Tones, view: number): string {
  const wall = blend([light, soft])
  const table = blend([soft, light])
  const glow = blend(['rgba(255,255,255,.95)', 'rgba(255,255,255,0)'], { round: true })
  const backdrop = [
    `<circle cx="375" cy="330" r="250" fill="#fff" opacity=".45"/>`,
    `<path d="M150 560V330a225 225 0 0 1 450 0v230z" fill="#fff" opacity=".5"/>`,
    `<g fill="${mid}" opacity=".1">${dots()}</g>`,
  ][(view - 1) % 3]
  return `${wall.definition}${table.definition}${glow.definition}
    <path d="M0 0h${SIDE}v${SIDE}H0z" fill="${wall.fill}"/>${backdrop}
    <ellipse cx="300" cy="240" rx="380" ry="300" fill="${glow.fill}"/>
    <path d="M0 560q375 -36 750 0v190H0z" fill="${table.fill}"/>
    <path d="M0 560q375 -36 750 0" fill="none" stroke="#fff" stroke-width="3" opacity=".7"/>`
}

const dots = () =>
  Array.from({ length: 60 }, (_, index) => {
    const row = Math.floor(index / 10)
    return `<circle cx="${(index % 10) * 80 + (row % 2) * 40 + 15}" cy="${row * 88 + 50}" r="9"/>`
  }).join('')

const standing = (drawn: string, x: number, y: number, scale: number, turn = 0) =>
  shadow(x, y, 250 * scale) + moved(x, y, scale, drawn, turn)

const arrangements: ((drawn: string) => string)[] = [
  (drawn) => standing(drawn, 375, 665, 2.3),
  (drawn) =>
    standing(drawn, 205, 590, 1.15) +
    standing(drawn, 550, 590, 1.15) +
    standing(drawn, 378, 672, 1.5),
  (drawn) => standing(drawn, 420, 800, 2.9, -7),
  (drawn) => standing(drawn, 265, 610, 1.45) + standing(drawn, 500, 670, 1.45),
]
