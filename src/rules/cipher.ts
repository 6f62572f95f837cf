/**
 * Texts that travel in a web address and are read only by a site that knows the same key. What comes
 * out fits into an address as it is.
 */

/** What both sides use until the deployment sets a key of its own. */
export const OPENING_KEY = 'morvane-opening'

const VECTOR = 12

async function keyOf(secret: string, use: KeyUsage): Promise<CryptoKey> {
  const bytes = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(secret))
  return crypto.subtle.importKey('raw', bytes, 'AES-GCM', false, [use])
}

export async function encipher(text: string, secret: string): Promise<string> {
  const iv = crypto.getRandomValues(new Uint8Array(VECTOR))
  const key = await keyOf(secret, 'encrypt')
  const body = await crypto.subtle.encrypt(
    { name: 'AES-GCM', iv },
    key,
    new TextEncoder().encode(text),
  )
  const bytes = [...iv, ...new Uint8Array(body)]
  return btoa(String.fromCharCode(...bytes))
    .replace(/\+/g, '-')
    .replace(/\//g, '_')
    .replace(/=+$/, '')
}

/** Nothing when the text was not made with this key. */
export async function decipher(text: string, secret: string): Promise<string | undefined> {
  try {
    const signs = atob(text.replace(/-/g, '+').replace(/_/g, '/'))
    const bytes = Uint8Array.from(signs, (sign) => sign.charCodeAt(0))
    const iv = bytes.slice(0, VECTOR)
    const key = await keyOf(secret, 'decrypt')
    const body = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, bytes.slice(VECTOR))
    return new TextDecoder().decode(body)
  } catch {
    return undefined
  }
}
