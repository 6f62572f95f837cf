/** How a post's card looks and acts on the different pages. */
export interface Look {
  /** Questions, and posts that stand for another one, are shown in short. */
  isShort?: boolean
  hasPlace?: boolean
  hasQuestion?: boolean
  /** A cart that opens the product, "购买" for whoever is signed in, or none. */
  products?: 'cart' | 'buy'
  /** "分享" gives a card of the post, or of the page. */
  share?: 'post' | 'page'
  /** What a tap on an option of a closed vote does; nothing when missing. */
  closedVote?: 'open' | 'tell' | 'send'
  /** Films are there also where the tenant has them switched off. */
  hasFilms?: boolean
}

export const looks = {
  feed: { products: 'cart', share: 'post', closedVote: 'open' },
  place: { hasPlace: true, products: 'cart', closedVote: 'open' },
  search: { hasPlace: true, products: 'cart', share: 'page', closedVote: 'open' },
  topic: { isShort: true, hasPlace: true, share: 'post', closedVote: 'tell' },
  home: { isShort: true, hasPlace: true, products: 'buy' },
  own: { isShort: true, hasPlace: true, hasQuestion: true, share: 'post', closedVote: 'open' },
  collected: { isShort: true, products: 'buy', closedVote: 'send', hasFilms: true },
} satisfies Record<string, Look>
