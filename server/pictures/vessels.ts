/*
 * Draws each packaging as a string of SVG shapes, laid from back to front so that later ones cover
 * earlier ones. Where shapes need a blend, its definition is written into the same string ahead of
 * them, and they refer to it by its fill. The table at the end is the only export: products.ts
 * looks up a part of the product's name there and moves the drawing by -100, -240, which brings
 * the foot at 100, 240 to 0, 0. Nothing is kept between calls.
 */
import type { Tones } from './colours'
import { blend, column, item, SERIF, words } from './draw'

/**
 * The packagings of the demo shop. Each stands in a box 200 wide and 240 high with its foot on the
 * lower edge, in the tones of its product, with an emblem and a few characters printed on it.
 */
type Vessel = (tones: Tones, emblem: string, text: string) => string

const GOLD = '#e9c987'
const PAPER = '#fffaf0'

/**
 * The fill comes before the rounding, so whoever wants other corners must pass PAPER too, as the
 * pouch does: 42 on a width of 84 turns both ends into half circles.
 */
const plate = (x: number, y: number, width: number, height: number, fill = PAPER, round = 6) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${round}" fill="${fill}"/>`

/** Light falling on something round: dark edges, a bright band left of the middle. */
const metal = ({ mid, deep }: Tones) => blend([deep, mid, mid, deep, deep], { across: true })

/**
 * Callers spread this and add an anchor or spacing of their own; a column takes it as it is.
 */
const print = (colour: string, size: number) => ({ colour, size, family: SERIF, weight: 700 })

/** Emblem over text: in a column when it is short, in a line otherwise. */
function label(emblem: string, text: string, x: number, y: number, colour: string, size = 24) {
  // Without text the emblem grows and moves down into the free room: on the pouch, y 104 and size
  // 25 put it at 129, the middle of its plate, 55 large.
  if (!text) return item(emblem, x, y + size, size * 2.2)
  // "龙井" has length 2 and becomes a column at full size; three or more make a centred line at 0.8
  // of it. The length counts UTF-16 units, so a rare character outside the basic plane counts as
  // two.
  return (
    item(emblem, x, y, size * 1.5) +
    (text.length > 2
      ? words(text, x, y + size * 1.9, { ...print(colour, size * 0.8), anchor: 'middle' })
      : column(text, x, y + size * 1.9, print(colour, size)))
  )
}

const tin: Vessel = (tones, emblem, text) => {
  const body = metal(tones)
  // The lid has a blend of its own, bright in the middle, which sets it apart from the body.
  const lid = blend([tones.deep, tones.mid, tones.deep], { across: true })
  // The body begins at 62 and the lid's side reaches down to 80, so the lid must come later to
  // hide the body's flat upper edge.
  return `${body.definition}${lid.definition}
    <path d="M45 62v160c0 10 25 18 55 18s55-8 55-18V62z" fill="${body.fill}"/>
    <path d="M58 64v166c4 3 9 5 14 6V64z" fill="#fff" opacity=".16"/>
    <path d="M42 30v34c0 9 26 16 58 16s58-7 58-16V30z" fill="${lid.fill}"/>
    <ellipse cx="100" cy="30" rx="58" ry="15" fill="${tones.mid}"/>
    <ellipse cx="100" cy="29" rx="48" ry="11" fill="#fff" opacity=".14"/>
    <path d="M42 62c0 9 26 16 58 16s58-7 58-16" fill="none" stroke="${GOLD}" stroke-width="2.5"/>
    <path d="M45 212c0 10 25 18 55 18s55-8 55-18" fill="none" stroke="${GOLD}" stroke-width="2"/>
    ${plate(70, 96, 60, 110)}
    <rect x="74" y="100" width="52" height="102" rx="4" fill="none" stroke="${GOLD}" stroke-width="1.5"/>
    ${label(emblem, text, 100, 122, tones.deep)}`
}

const giftbox: Vessel = (tones, emblem, text) => {
  const front = blend([tones.mid, tones.deep])
  // The lid's front ends at 138 and covers the top of the box, which begins at 118. With text the
  // emblem shrinks from 60 to 40 and rises from the circle's centre at 160 to 140, leaving the
  // line below free.
  return `${front.definition}
    <path d="M8 96 40 66h120l32 30z" fill="${tones.mid}"/>
    <path d="M8 96 40 66h120l32 30z" fill="#fff" opacity=".2"/>
    <rect x="14" y="118" width="172" height="120" rx="3" fill="${front.fill}"/>
    <rect x="8" y="96" width="184" height="42" rx="3" fill="${tones.deep}"/>
    <rect x="8" y="96" width="184" height="42" rx="3" fill="#fff" opacity=".1"/>
    <rect x="14" y="138" width="172" height="7" fill="#000" opacity=".16"/>
    <path d="M8 134h184" stroke="${GOLD}" stroke-width="2"/>
    <circle cx="100" cy="160" r="50" fill="${PAPER}"/>
    <circle cx="100" cy="160" r="45" fill="none" stroke="${GOLD}" stroke-width="2"/>
    ${text ? item(emblem, 100, 140, 40) + words(text, 100, 188, { ...print(tones.deep, 24), anchor: 'middle', spacing: 2 }) : item(emblem, 100, 160, 60)}`
}

/**
 * The front runs from 34 to 152 and the side takes the rest up to 170, so circle, emblem and text
 * are centred on 93, not 100.
 */
const bag: Vessel = (tones, emblem, text) => {
  const front = blend([tones.soft, tones.mid])
  // The rear handle comes before the front, which hides its ends; the gold one comes after and
  // stays whole.
  return `${front.definition}
    <path d="M72 74c0-62 56-62 56 0" fill="none" stroke="${tones.deep}" stroke-width="5"/>
    <path d="M34 62h118v178H34z" fill="${front.fill}"/>
    <path d="m152 62 18 12v154l-18 12z" fill="${tones.deep}" opacity=".85"/>
    <path d="m152 62 9 90-9 88z" fill="#000" opacity=".14"/>
    <path d="M34 62h118v16H34z" fill="#fff" opacity=".25"/>
    <path d="M66 78c0-66 56-66 56 0" fill="none" stroke="${GOLD}" stroke-width="5"/>
    <circle cx="66" cy="76" r="4" fill="${tones.deep}"/><circle cx="122" cy="76" r="4" fill="${tones.deep}"/>
    <circle cx="93" cy="140" r="36" fill="${PAPER}"/>
    ${item(emblem, 93, 140, 46)}
    ${words(text, 93, 208, { ...print(tones.deep, 24), anchor: 'middle', spacing: 4 })}`
}

const pouch: Vessel = (tones, emblem, text) => {
  const front = blend([tones.deep, tones.mid, tones.mid, tones.deep], { across: true })
  return `${front.definition}
    <path d="M40 16h120l8 196c1 18-10 26-24 26H56c-14 0-25-8-24-26z" fill="${front.fill}"/>
    <path d="M40 16h120l1 22H39z" fill="#000" opacity=".16"/>
    <path d="M39 46h122" stroke="#fff" stroke-width="2" opacity=".4" stroke-dasharray="5 4"/>
    <path d="M50 50c-4 60-6 110-6 160" stroke="#fff" stroke-width="7" opacity=".16" fill="none"/>
    <path d="M34 214c40 16 92 16 132 0" stroke="#000" stroke-width="3" opacity=".14" fill="none"/>
    ${plate(58, 66, 84, 126, PAPER, 42)}
    ${label(emblem, text, 100, 104, tones.deep, 25)}`
}

const jar: Vessel = (tones, emblem, text) => {
  const glass = blend(['#fff', tones.soft, tones.soft, '#fff'], { across: true })
  // The filling keeps 8 units from the glass at the sides and below; change both paths together.
  // An emblem without text sits at 168, the middle of the plate.
  return `${glass.definition}
    <path d="M44 76c-10 10-14 22-14 40v96c0 18 10 28 28 28h84c18 0 28-10 28-28v-96c0-18-4-30-14-40z" fill="${glass.fill}"/>
    <path d="M38 128c30-10 94-10 124 0v82c0 14-8 22-22 22H60c-14 0-22-8-22-22z" fill="${tones.mid}" opacity=".85"/>
    <path d="M48 92c-6 10-8 20-8 34v80" stroke="#fff" stroke-width="8" stroke-linecap="round" opacity=".6" fill="none"/>
    <rect x="42" y="36" width="116" height="42" rx="9" fill="${tones.deep}"/>
    <path d="M42 48h116M42 58h116M42 68h116" stroke="#fff" stroke-width="1.5" opacity=".25"/>
    ${plate(58, 122, 84, 92, PAPER, 10)}
    ${text ? item(emblem, 100, 152, 46) + words(text, 100, 202, { ...print(tones.deep, 22), anchor: 'middle' }) : item(emblem, 100, 168, 62)}`
}

const bottle: Vessel = (tones, emblem, text) => {
  const glass = metal(tones)
  // The cap reaches down to 48, over the neck's open edge at 44.
  return `${glass.definition}
    <path d="M84 44v34c0 12-26 18-26 44v100c0 12 6 18 18 18h48c12 0 18-6 18-18V122c0-26-26-32-26-44V44z" fill="${glass.fill}"/>
    <path d="M70 120v100" stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".3"/>
    <rect x="80" y="8" width="40" height="40" rx="5" fill="${GOLD}"/>
    <path d="M80 40h40" stroke="#000" stroke-width="3" opacity=".15"/>
    ${plate(62, 128, 76, 92)}
    ${text ? item(emblem, 100, 156, 42) + words(text, 100, 204, { ...print(tones.deep, 21), anchor: 'middle' }) : item(emblem, 100, 174, 56)}`
}

const card: Vessel = (tones, emblem, text) => {
  const front = blend([tones.mid, tones.deep], { across: true })
  // The content lies inside the turned group, so whatever is printed tilts with its card and is
  // placed as if the card were upright.
  const face = (turn: number, fill: string, content = '') =>
    `<g transform="rotate(${turn} 100 150)"><rect x="4" y="92" width="192" height="120" rx="12" fill="${fill}"/>${content}</g>`
  // The rear card is drawn twice, the second time as a thin shade over the first. The front one
  // turns the other way, so that both show.
  return `${front.definition}
    ${face(9, tones.soft)}${face(9, 'rgba(0,0,0,.06)')}
    ${face(
      -6,
      front.fill,
      `<path d="M4 180c60-50 120 20 192-50v70a12 12 0 0 1-12 12H16a12 12 0 0 1-12-12z" fill="#fff" opacity=".1"/>
      ${item(emblem, 44, 130, 44)}
      ${words(text, 22, 194, { colour: '#fff', size: 26, spacing: 3 })}
      <g fill="none" stroke="${GOLD}" stroke-width="4" stroke-linecap="round"><path d="M152 118q10 12 0 24M163 111q16 19 0 38M174 104q22 26 0 52"/></g>`,
    )}`
}

const roll: Vessel = (tones, emblem, text) => {
  const sticker = (x: number, y: number, size: number) =>
    `<circle cx="${x}" cy="${y}" r="${size}" fill="${tones.mid}"/><circle cx="${x}" cy="${y}" r="${size * 0.84}" fill="${PAPER}"/>${item(emblem, x, y, size * 1.15)}`
  // The loose end comes first, so the roll covers where it begins. The text goes on the core and
  // the emblem on the sticker, so neither has to make room for the other.
  return `
    <path d="M96 238h98v-58h-98z" fill="#fff"/><path d="M96 238h98v-3H96z" fill="#000" opacity=".1"/>
    <circle cx="88" cy="146" r="92" fill="${tones.deep}"/>
    <circle cx="88" cy="146" r="86" fill="${PAPER}"/>
    <g fill="none" stroke="${tones.soft}" stroke-width="2"><circle cx="88" cy="146" r="78"/><circle cx="88" cy="146" r="70"/><circle cx="88" cy="146" r="62"/><circle cx="88" cy="146" r="54"/></g>
    <circle cx="88" cy="146" r="46" fill="${tones.mid}"/><circle cx="88" cy="146" r="38" fill="${tones.light}"/>
    ${words(text, 88, 155, { ...print(tones.deep, 25), anchor: 'middle' })}
    ${sticker(166, 208, 25)}`
}

/**
 * Emblem and text are left out, so a name that carries them gives the same drawing as one without,
 * if the tones are equal.
 */
const thermos: Vessel = (tones) => {
  const steel = metal(tones)
  return `${steel.definition}
    <path d="M62 74h76c6 0 8 4 8 10v138c0 12-6 18-18 18H72c-12 0-18-6-18-18V84c0-6 2-10 8-10z" fill="${steel.fill}"/>
    <path d="M72 90v136" stroke="#fff" stroke-width="9" stroke-linecap="round" opacity=".3"/>
    <rect x="62" y="62" width="76" height="14" fill="#d9dee4"/>
    <path d="M68 16c0-8 6-12 14-12h36c8 0 14 4 14 12v46H68z" fill="${tones.deep}"/>
    <path d="M78 18v38" stroke="#fff" stroke-width="5" stroke-linecap="round" opacity=".25"/>
    <path d="M54 214h92" stroke="#fff" stroke-width="3" opacity=".4"/>`
}

const mug: Vessel = (tones, emblem) => {
  const glaze = blend([tones.soft, tones.mid], { across: true })
  // The handle comes first, so the body, whose edge is at 152, covers its ends at 148. The emblem
  // is centred on the body at 86, since the handle takes up the right side.
  return `${glaze.definition}
    <path d="M148 130c54-14 54 74 0 62" fill="none" stroke="${tones.mid}" stroke-width="15"/>
    <path d="M20 100h132v104c0 24-12 36-36 36H56c-24 0-36-12-36-36z" fill="${glaze.fill}"/>
    <ellipse cx="86" cy="100" rx="66" ry="15" fill="${tones.light}"/>
    <ellipse cx="86" cy="103" rx="56" ry="10" fill="${tones.deep}" opacity=".5"/>
    ${item(emblem, 86, 176, 72)}`
}

/**
 * Takes nothing from the product: the colours and both icons are fixed, and the tones show only in
 * the ground behind it.
 */
const tray: Vessel = () => {
  const bamboo = blend(['#e6bf7d', '#c08d48'])
  return `${bamboo.definition}
    <path d="M34 150h132l34 66H0z" fill="${bamboo.fill}"/>
    <path d="M46 160h108l22 44H24z" fill="#a87736"/>
    <path d="m64 160-14 44m32-44-6 44m24-44v44m18-44 6 44m12-44 14 44" stroke="#e6bf7d" stroke-width="5"/>
    <path d="M0 216h200v14c0 6-4 10-10 10H10c-6 0-10-4-10-10z" fill="#9a6a2d"/>
    ${item('teapot', 84, 134, 104)}${item('teacup-without-handle', 146, 168, 46)}`
}

/**
 * The keys are the words that product names use. A renamed key no longer matches its old names,
 * which then fall back to an icon or a ware chosen by hash.
 */
export const vessels: Record<string, Vessel> = {
  tin,
  giftbox,
  bag,
  pouch,
  jar,
  bottle,
  card,
  roll,
  thermos,
  mug,
  tray,
}
