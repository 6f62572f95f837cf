/*
 * Supplies the app's small pictures, mostly as functions that return functions: the outer call
 * fixes text, colour or object, and the inner one takes no arguments and draws. That is the form
 * in which a list of named drawings wants them, so nothing is drawn until a picture is asked for.
 * Line signs are paths from one table, scaled by `stroke`; objects come from the icon set through
 * `item`. A wrong object name therefore shows up when the picture is drawn, not when the list is
 * built.
 */
import { tones, type Tone } from './colours'
import { blend, item, SERIF, sheet, words } from './draw'

/** What the app's own small pictures are made of: signs, badges, empty states, document frames. */

export const BLUE = '#036eb7'
export const RED = '#fe0419'
export const GREY = '#9aa3ad'

/** Strokes on a field of 24 by 24. */
const strokes = {
  left: 'M15 5l-7 7 7 7',
  right: 'M9 5l7 7-7 7',
  up: 'M5 15l7-7 7 7',
  down: 'M5 9l7 7 7-7',
  sort: 'M8 10l4-5 4 5zM8 14l4 5 4-5z',
  cross: 'M6 6l12 12M18 6L6 18',
  check: 'M6 12.5l4.2 4.2L18 8',
  plus: 'M12 6v12M6 12h12',
  dots: 'M5 12h.01M12 12h.01M19 12h.01',
  home: 'M4 11l8-7 8 7v9h-5.5v-6h-5v6H4z',
  shop: 'M4 9l1.5-5h13L20 9M4 9a2.7 2.7 0 0 0 5.3 0 2.7 2.7 0 0 0 5.4 0A2.7 2.7 0 0 0 20 9M5.5 12v8h13v-8M10 20v-5h4v5',
  box: 'M12 3l8 4.5v9L12 21l-8-4.5v-9zM4 7.5l8 4.5 8-4.5M12 12v9M8 5.2l8 4.6',
  person: 'M12 12a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM4.5 20.5c.6-4 3.6-6 7.5-6s6.9 2 7.5 6z',
  search: 'M10.5 17a6.5 6.5 0 1 0 0-13 6.5 6.5 0 0 0 0 13zM15.5 15.5L20 20',
  filter: 'M4 5h16l-6 7.5V19l-4-2v-4.5z',
  star: 'M12 3.5l2.6 5.4 5.9.8-4.3 4.1 1.1 5.9L12 16.8l-5.3 2.9 1.1-5.9L3.5 9.7l5.9-.8z',
  heart: 'M12 20S4 15 4 9.3A4.3 4.3 0 0 1 12 7a4.3 4.3 0 0 1 8 2.3C20 15 12 20 12 20z',
  bubble: 'M4 5h16v11h-8l-4.5 4v-4H4z',
  share: 'M14 5l6 6-6 6v-3.5C9 13.5 6 15 4 19c0-6 4-10 10-10.5z',
  play: 'M8 5l11 7-11 7z',
  cart: 'M3 4h2.5l2 11h10L20 7.5H6M9 19.5h.01M16 19.5h.01',
  pen: 'M4 20l1-4.5L16 4.5l3.5 3.5L8.5 19zM14 6.5l3.5 3.5',
  pin: 'M12 21s-7-6.5-7-11.5a7 7 0 0 1 14 0C19 14.5 12 21 12 21zM12 12a2.5 2.5 0 1 0 0-5 2.5 2.5 0 0 0 0 5z',
  phone:
    'M6 4h3l1.5 4.5L8.5 10a11 11 0 0 0 5.5 5.5l1.5-2L20 15v3c0 1.5-1 2-2 2C10.5 20 4 13.5 4 6c0-1 .5-2 2-2z',
  eye: 'M3 12s3.5-6 9-6 9 6 9 6-3.5 6-9 6-9-6-9-6zM12 14.5a2.5 2.5 0 1 0 0-5 2.5 2.5 0 0 0 0 5z',
  camera: 'M4 8h3.5L9 5.5h6L16.5 8H20v11H4zM12 16.5a3.3 3.3 0 1 0 0-6.6 3.3 3.3 0 0 0 0 6.6z',
  horn: 'M4 10v4h3l8 4V6l-8 4zM18 9.5c1.3 1.5 1.3 3.5 0 5',
  headset:
    'M4.5 15v-3a7.5 7.5 0 0 1 15 0v3M4.5 14H7v5H4.5zM17 14h2.5v5H17zM19 19c0 2-2.5 2.5-5 2.5',
  hash: 'M9 4L7 20M17 4l-2 16M4.5 9h16M3.5 15h16',
  copy: 'M8 8h12v12H8zM5 16H4V4h12v1',
  chart: 'M4 20h16M7 17v-5M12 17V6M17 17v-8',
  radar: 'M12 12l6-6M12 20a8 8 0 1 1 8-8M12 16a4 4 0 1 1 4-4',
  sound: 'M4 10v4h3l5 4V6l-5 4zM15.5 9c1.5 1.7 1.5 4.3 0 6M18 6.5c3 3.3 3 7.7 0 11',
  page: 'M6 3h8l4 4v14H6zM9 11h6M9 15h6',
  list: 'M8 6h12M8 12h12M8 18h12M4 6h.01M4 12h.01M4 18h.01',
  clock: 'M12 21a9 9 0 1 0 0-18 9 9 0 0 0 0 18zM12 7v5l3.5 2',
  wide: 'M4 9V4h5M20 9V4h-5M4 15v5h5M20 15v5h-5',
  topmost: 'M6 5h12M12 20V9M7 13l5-5 5 5',
  lock: 'M6 11h12v9H6zM8.5 11V8a3.5 3.5 0 0 1 7 0v3',
}

/**
 * Taken from the keys of the table, so a sign that has no path is a type error.
 */
type Stroke = keyof typeof strokes

/**
 * Scales the field of 24 to `size`, and the line with it: 96 is a factor of 4, which turns a width
 * of 1.8 into 7.2. The dots are lines of almost no length, seen only through their round caps, so
 * their stroke width is their diameter; they take 3 whatever `width` says.
 */
const stroke = (name: Stroke, colour: string, { filled = false, size = 96, width = 1.8 } = {}) =>
  `<g transform="scale(${size / 24})" fill="${filled ? colour : 'none'}" stroke="${colour}" stroke-width="${name === 'dots' ? 3 : width}" stroke-linecap="round" stroke-linejoin="round"><path d="${strokes[name]}"/></g>`

/**
 * The sheet stays 96 by 96 whatever `size` the options give, so a smaller sign sits in the top
 * left corner.
 */
export const sign =
  (name: Stroke, colour = '#333', options = {}) =>
  () =>
    sheet(96, 96, stroke(name, colour, options))

/** A sign in white on a coloured disc. */
export const disc =
  (name: Stroke, colour = BLUE, options = {}) =>
  () =>
    sheet(
      96,
      96,
      `<circle cx="48" cy="48" r="46" fill="${colour}"/><g transform="translate(20 20)">${stroke(name, '#fff', { size: 56, width: 2.4, ...options })}</g>`,
    )

/**
 * The radius of 42 and half the stroke, 2.5, reach 44.5 of the 48 available, so the line is not
 * cut at the edge.
 */
export const ring = () =>
  sheet(96, 96, `<circle cx="48" cy="48" r="42" fill="#fff" stroke="#c8cdd3" stroke-width="5"/>`)

export const badge =
  (text: string, tone: Tone = 'coral') =>
  () => {
    // Spreading the text counts whole characters, where `length` would count an emoji twice or
    // more. Each gets 40 for type of size 36, and 28 is left for both margins: three characters
    // make 3 * 40 + 28 = 148.
    const width = [...text].length * 40 + 28
    const ground = blend([tones[tone].mid, tones[tone].deep], { across: true })
    return sheet(
      width,
      56,
      `${ground.definition}<rect width="${width}" height="56" rx="12" fill="${ground.fill}"/>${words(text, width / 2, 41, { colour: '#fff', size: 36, anchor: 'middle' })}`,
    )
  }

/** A rubber stamp over a tile: "已售罄". */
export const stamp = (text: string) => () =>
  sheet(
    240,
    240,
    `<circle cx="120" cy="120" r="104" fill="#201d1d" opacity=".58"/><g transform="rotate(-14 120 120)"><circle cx="120" cy="120" r="92" fill="none" stroke="#fff" stroke-width="3" stroke-dasharray="7 6"/>${words(text, 120, 136, { colour: '#fff', size: 46, anchor: 'middle' })}</g>`,
  )

/** An object that stands alone on a soft cloud: nothing here yet. */
export const nothing = (object: string) => () =>
  sheet(
    400,
    320,
    `<path d="M60 238c-38 0-46-54-8-62 0-62 78-84 112-40 36-50 126-28 122 38 56-8 66 64 12 64z" fill="#e9f1f8"/><ellipse cx="200" cy="262" rx="130" ry="14" fill="#dfe7ee"/><g opacity=".92">${item(object, 200, 172, 168)}</g>${item('sparkles', 318, 86, 44)}`,
  )

/** A place to put the photo of a document. */
export const paper = (caption: string, object: string) => () =>
  sheet(
    500,
    320,
    `<rect x="6" y="6" width="488" height="308" rx="20" fill="#f1f7fd" stroke="#a9cdec" stroke-width="3" stroke-dasharray="12 9"/>
    <rect x="120" y="44" width="260" height="164" rx="14" fill="#fff"/><g opacity=".8">${item(object, 184, 126, 90)}</g>
    <path d="M250 92h96M250 122h96M250 152h60" stroke="#c9dff2" stroke-width="12" stroke-linecap="round"/>
    <circle cx="250" cy="208" r="34" fill="${BLUE}"/><g transform="translate(230 188)">${stroke('camera', '#fff', { size: 40, width: 2 })}</g>
    ${words(caption, 250, 282, { colour: '#5f7488', size: 28, anchor: 'middle', weight: 500 })}`,
  )

/** A coloured band that text stands on. */
export const band =
  (tone: Tone, width = 750, height = 300) =>
  () => {
    // The circles are placed in shares of the width and height, so they follow any size. Some
    // reach past the edge on purpose of their numbers, such as the one centred at 1.05 of the
    // height, and the sheet cuts them off there.
    const { mid, deep } = tones[tone]
    const ground = blend([deep, mid], { across: true })
    return sheet(
      width,
      height,
      `${ground.definition}<path d="M0 0h${width}v${height}H0z" fill="${ground.fill}"/><g fill="#fff" opacity=".09"><circle cx="${width * 0.86}" cy="${height * 0.2}" r="${height * 0.55}"/><circle cx="${width * 0.62}" cy="${height * 1.05}" r="${height * 0.42}"/><circle cx="${width * 0.08}" cy="${height * 0.95}" r="${height * 0.3}"/></g>`,
    )
  }

/**
 * 124 of 128 leaves a margin of 2 on each side.
 */
export const object = (name: string) => () => sheet(128, 128, item(name, 64, 64, 124))

/** An entry tile: the object on a tinted, rounded ground. */
export const tile = (name: string, tone: Tone) => () => {
  const { light, soft } = tones[tone]
  const ground = blend([light, soft])
  return sheet(
    128,
    128,
    `${ground.definition}<rect width="128" height="128" rx="40" fill="${ground.fill}"/>${item(name, 64, 64, 84)}`,
  )
}

/**
 * Apart from the sign's white tile the ground is transparent and the name is white, so it can be
 * read only on a coloured surface.
 */
export const wordmark = () =>
  sheet(
    268,
    64,
    `<rect y="4" width="56" height="56" rx="16" fill="#fff"/><path d="M14 44V22l14 14 14-14v22" fill="none" stroke="${BLUE}" stroke-width="7" stroke-linecap="round" stroke-linejoin="round"/>${words('Morvane', 70, 46, { colour: '#fff', size: 42, weight: 700 })}`,
  )

/**
 * The round ends add half the stroke, 13, to the path, which runs from 62 to 178. The letter
 * therefore covers 49 to 191 and stands in the middle of 240.
 */
export const mark = () =>
  sheet(
    240,
    240,
    `<rect width="240" height="240" rx="56" fill="${BLUE}"/><path d="M62 172V80l58 58 58-58v92" fill="none" stroke="#fff" stroke-width="26" stroke-linecap="round" stroke-linejoin="round"/>`,
  )

export const coupon = () => {
  // The half circles of radius 24 at both sides curve inwards because their sweep flag is 0,
  // against 1 at the corners; the page shows through them. The right side adds up as 16 + 60 + 48
  // + 60 + 16 = 200, the height of the sheet, so changing one piece means changing another.
  const ground = blend(['#ff7a59', RED], { across: true })
  return sheet(
    300,
    200,
    `${ground.definition}<path d="M16 0h268a16 16 0 0 1 16 16v60a24 24 0 0 0 0 48v60a16 16 0 0 1-16 16H16a16 16 0 0 1-16-16v-60a24 24 0 0 0 0-48V16A16 16 0 0 1 16 0z" fill="${ground.fill}"/><path d="M212 20v160" stroke="#fff" stroke-width="3" stroke-dasharray="9 8" opacity=".7"/>${words('券', 106, 132, { colour: '#fff', size: 88, anchor: 'middle', family: SERIF })}`,
  )
}

/** The head of a zone: its name beside what it is about, or above it where there is height. */
export const head =
  (title: string, object: string, tone: Tone, width = 750, height = 300) =>
  () => {
    const { mid, deep } = tones[tone]
    const ground = blend([deep, mid], { across: true })
    // The default of 750 by 300 is not tall, since 300 is below 375; a square is.
    const isTall = height > width / 2
    // The smaller of two limits wins, one from the height and one from the width shared among the
    // characters. At 750 by 300 they are 78 and 390 / length, so five characters still get 78 and
    // six get 65. An empty title leaves the limit from the height.
    const size = Math.min(height * 0.26, (width * (isTall ? 0.8 : 0.52)) / title.length)
    // Middle and radius of the pale disc. The object's side is 1.45 times the radius, so the
    // corners of its square lie about on the disc's edge: at 750 by 300 the disc has its middle at
    // 607.5, 150 and a radius of 120, and the object measures 174.
    const [x, y, reach] = isTall
      ? [width / 2, height * 0.62, width * 0.3]
      : [width * 0.81, height / 2, height * 0.4]
    // Shared by both forms. SVG places text by its base line, so the wide form goes 0.36 of the
    // size below the middle to make the letters look centred.
    const print = { colour: '#fff', size, family: SERIF, weight: 900 }
    return sheet(
      width,
      height,
      `${ground.definition}<path d="M0 0h${width}v${height}H0z" fill="${ground.fill}"/><circle cx="${x}" cy="${y}" r="${reach}" fill="#fff" opacity=".18"/>${item(object, x, y, reach * 1.45)}${
        isTall
          ? words(title, x, height * 0.24, { ...print, anchor: 'middle' })
          : words(title, width * 0.07, height / 2 + size * 0.36, print)
      }`,
    )
  }
