import createPurifier from 'dompurify'

/** What a rich text may be made of; of everything else only the words stay. */
const TAGS =
  'a abbr audio b blockquote br caption center code col colgroup dd del div dl dt em figcaption figure font h1 h2 h3 h4 h5 h6 hr i img ins li mark ol p pre q s section small source span strike strong sub sup table tbody td tfoot th thead tr u ul video'
const ADDRESSES = ['href', 'src', 'poster']
const ATTRIBUTES =
  'align alt border cellpadding cellspacing color colspan controls height rowspan size start style title valign width'.split(
    ' ',
  )
const STYLES =
  /^(color|background-color|display|float|clear|width|max-width|min-width|vertical-align|line-height|letter-spacing|box-sizing|list-style-type|(font|text|white-space|margin|padding|border|flex)(?!-image).*)$/

/** In pixels, of which a phone has one for two layout units: one person's text leaves room for others'. */
const MOST = [
  [/^font-size$/, 30],
  [/^line-height$/, 60],
  [/^border-(top|right|bottom|left)-width$/, 10],
  [/^(padding|margin)-/, 50],
] as const
const PIXELS: Record<string, number> = {
  px: 1,
  pt: 4 / 3,
  pc: 16,
  em: 16,
  rem: 16,
  ex: 8,
  ch: 8,
  mm: 3.8,
  cm: 38,
  in: 96,
  '%': 4,
  vw: 4,
  vh: 8,
}
/** Of letters and lines a share, or a bare number, counts by the letter. */
const OF_LETTERS: Record<string, number> = { ...PIXELS, '%': 0.16 }
const OF_LINES: Record<string, number> = { ...OF_LETTERS, '': 16 }
const unitsOf = (name: string) =>
  name === 'line-height' ? OF_LINES : name === 'font-size' ? OF_LETTERS : PIXELS

/** What is larger becomes the largest; what can't be told (a sum, a unit that nobody uses) goes. */
function limit(style: CSSStyleDeclaration, name: string) {
  const most = MOST.find(([names]) => names.test(name))?.[1]
  const value = style.getPropertyValue(name)
  if (!most || /^[a-z-]*$/.test(value)) return
  const [, number, unit = ''] = /^(-?[\d.]+(?:e[+-]?\d+)?)([a-z]+|%)?$/i.exec(value) ?? []
  const pixels = Number(number) * (unitsOf(name)[unit] ?? (Number(number) && Infinity))
  if (Number.isNaN(pixels)) style.removeProperty(name)
  else if (Math.abs(pixels) > most) style.setProperty(name, `${most * Math.sign(pixels)}px`)
}

const purifier = createPurifier(window)

purifier.addHook('afterSanitizeAttributes', (element) => {
  const { style } = element as HTMLElement
  for (const name of Array.from(style ?? []))
    if (!STYLES.test(name) || /url\(/i.test(style.getPropertyValue(name)))
      style.removeProperty(name)
    else limit(style, name)
  if (element.tagName === 'IMG') {
    element.setAttribute('loading', 'lazy')
    // Without it the picture's address would be read out.
    if (!element.hasAttribute('alt')) element.setAttribute('alt', '')
  }
  if (element.tagName === 'VIDEO') element.setAttribute('playsinline', '')
})

const rules = {
  ALLOWED_TAGS: TAGS.split(' '),
  ALLOWED_ATTR: [...ADDRESSES, ...ATTRIBUTES],
  ALLOWED_URI_REGEXP: /^(https?:)?\/\//i,
  ADD_URI_SAFE_ATTR: ATTRIBUTES,
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
}

/** A rich text from a server or a person as markup that can do no harm. */
export const cleanMarkup = (html: string): string => purifier.sanitize(html, rules)

export const cleanFragment = (html: string): DocumentFragment =>
  document.importNode(purifier.sanitize(html, { ...rules, RETURN_DOM_FRAGMENT: true })!, true)
