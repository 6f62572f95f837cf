/** Web addresses that come from links, codes and messages. */

export const isWebAddress = (text: string): boolean => /^https?:\/\//i.test(text)

/**
 * The web address in a text that was encoded on its way, however often. It is decoded no further
 * than to its beginning, so that its own query stays as it was; malformed text stays as it is.
 */
export function readWebAddress(text = ''): string {
  let address = text
  while (!isWebAddress(address)) {
    const next = decoded(address)
    if (next === address) return text
    address = next
  }
  return address
}

/** Decodes a text once; malformed text stays as it is. */
export function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Whether an address lies on a site: the same origin, and the site's path or one below it. */
export function isOnSite(address: string, site: string): boolean {
  const url = parse(address)
  const base = parse(site)
  if (!url || !base || url.origin !== base.origin || url.username) return false
  const folder = base.pathname.replace(/\/$/, '')
  return url.pathname === folder || url.pathname.startsWith(`${folder}/`)
}

function parse(address: string): URL | undefined {
  try {
    return isWebAddress(address) ? new URL(address) : undefined
  } catch {
    return undefined
  }
}

/** An address with more values at its end, written as they are. */
export const withValues = (address: string, values: Record<string, string>): string =>
  Object.entries(values).reduce(
    (whole, [name, value]) => `${whole}${whole.includes('?') ? '&' : '?'}${name}=${value}`,
    address,
  )
