/** A family of tones, from the lightest ground to the darkest print. */
export interface Tones {
  light: string
  soft: string
  mid: string
  deep: string
}

/**
 * `satisfies` checks each family but keeps the exact keys, from which `Tone` is made. The order
 * counts as well: `toneOf` picks by position, so adding, removing or moving a family recolours
 * names that have no fixed tone.
 */
export const tones = {
  jade: { light: '#f1f9f1', soft: '#cfe8d5', mid: '#4f9d78', deep: '#1f5c46' },
  mint: { light: '#eefaf7', soft: '#c6ebe3', mid: '#35a897', deep: '#13695f' },
  sky: { light: '#eff7fe', soft: '#c9e2f8', mid: '#3d8fd6', deep: '#0d4f91' },
  night: { light: '#eceff6', soft: '#c3cbe0', mid: '#4a5a8c', deep: '#1d2747' },
  plum: { light: '#f8f1f8', soft: '#e2cde4', mid: '#93579c', deep: '#4f2559' },
  rose: { light: '#fff2f3', soft: '#f8d0d6', mid: '#dd6f82', deep: '#a12f45' },
  coral: { light: '#fff3ee', soft: '#fbd3c3', mid: '#e2704a', deep: '#9c3517' },
  amber: { light: '#fff8ea', soft: '#fbe0ae', mid: '#dd9a2e', deep: '#8a5510' },
  lemon: { light: '#fffbe6', soft: '#faeca6', mid: '#d6b21f', deep: '#75610b' },
  sand: { light: '#faf6f0', soft: '#e8dac6', mid: '#b08a5e', deep: '#6b4b2a' },
} satisfies Record<string, Tones>

export type Tone = keyof typeof tones

const families = Object.values(tones)

/** The same family for the same name, always. */
export const toneOf = (name: string): Tones => families[hash(name) % families.length]!

/**
 * `>>> 0` cuts each step to an unsigned 32-bit number, so the result is never negative and its
 * remainder is a valid index. An empty text gives 7; "a" gives 7 * 31 + 97 = 314, which `toneOf`
 * turns into position 4, plum.
 */
export function hash(text: string): number {
  let value = 7
  for (const letter of text) value = (value * 31 + letter.codePointAt(0)!) >>> 0
  return value
}
