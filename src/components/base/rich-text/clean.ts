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

const purifier = createPurifier(window)

purifier.addHook('afterSanitizeAttributes', (element) => {
  const { style } = element as HTMLElement
  for (const name of Array.from(style ?? []))
    if (!STYLES.test(name) || /url\(/i.test(style.getPropertyValue(name)))
      style.removeProperty(name)
  if (element.tagName === 'IMG') element.setAttribute('loading', 'lazy')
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
