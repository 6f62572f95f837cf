/** Random hexadecimal text; `crypto.randomUUID` is missing over plain http. */
export const randomText = (bytes = 12): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(bytes)), (byte) =>
    byte.toString(16).padStart(2, '0'),
  ).join('')
