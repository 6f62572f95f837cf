/*
 * Builds the strings of SVG that the pictures are joined from: `sheet` makes the outer element,
 * and the other functions return fragments to go inside it. Gradients take their ids from one
 * counter shared by all pictures, so the same picture drawn twice has different markup. Text is
 * escaped in `words`, whereas `sheet` and `moved` insert their content as it is and expect
 * finished markup.
 */
import { icons } from '@iconify-json/noto'
import { choiceOf } from '../lines'

/** Pieces of SVG that the pictures are put together from. */

export const SERIF = `"Noto Serif CJK SC","Songti SC",STSong,serif`
export const SANS = `"PingFang SC","Noto Sans CJK SC","Microsoft YaHei",sans-serif`

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
/**
 * Replaces in a single pass, so the ampersand of an entity it has just written is not escaped
 * again.
 */
const escaped = (text: string) => text.replace(/[&<>"]/g, (letter) => escapes[letter]!)

export const sheet = (width: number, height: number, content: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`

/**
 * Looks among the icons first and then follows an alias one step to the icon it stands for.
 */
const drawing = (name: string) =>
  choiceOf(icons.icons, name) ?? choiceOf(icons.icons, choiceOf(icons.aliases ?? {}, name)?.parent)

export const isDrawn = (name: string): boolean => !!drawing(name)

/** An object of the icon set with its middle at x, y. */
export function item(name: string, x: number, y: number, size: number): string {
  const icon = drawing(name)
  // A wrong name stops the whole picture instead of leaving a gap; callers that are not sure of a
  // name ask `isDrawn` first.
  if (!icon) throw new Error(`the icon set has no "${name}"`)
  const corner = `x="${x - size / 2}" y="${y - size / 2}"`
  return `<svg ${corner} width="${size}" height="${size}" viewBox="0 0 128 128">${icon.body}</svg>`
}

/**
 * SVG applies the list from right to left: the content is scaled and turned around its own origin
 * and only then moved to x, y.
 */
export const moved = (x: number, y: number, scale: number, content: string, turn = 0): string =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${content}</g>`

let gradients = 0

/** A fill that runs from one colour to the next; give `across` to run it sideways. */
export function blend(colours: string[], { across = false, round = false } = {}) {
  // A fill finds its gradient by id, so ids must differ wherever several pictures share a page.
  // The counter returns to 0 after 999,999, so equal ids lie a million gradients apart.
  const id = `g${(gradients = (gradients + 1) % 1_000_000)}`
  const stops = colours
    .map((colour, index) => {
      // Spreads the colours evenly: three of them stand at 0.00, 0.50 and 1.00. A single colour
      // would divide by zero, hence the fixed 0.
      const offset = colours.length > 1 ? index / (colours.length - 1) : 0
      return `<stop offset="${offset.toFixed(2)}" stop-color="${colour}"/>`
    })
    .join('')
  const definition = round
    ? `<radialGradient id="${id}">${stops}</radialGradient>`
    : `<linearGradient id="${id}" x2="${across ? 1 : 0}" y2="${across ? 0 : 1}">${stops}</linearGradient>`
  return { definition, fill: `url(#${id})` }
}

/** What an object throws on the ground below it. */
export function shadow(x: number, y: number, width: number, strength = 0.28): string {
  // Both stops have the same colour and only the opacity falls to 0, so the edge fades out without
  // a visible rim.
  const { definition, fill } = blend([`rgba(30,25,20,${strength})`, 'rgba(30,25,20,0)'], {
    round: true,
  })
  return `${definition}<ellipse cx="${x}" cy="${y}" rx="${width / 2}" ry="${width / 11}" fill="${fill}"/>`
}

interface Type {
  colour: string
  size: number
  family?: string
  weight?: number
  anchor?: 'start' | 'middle' | 'end'
  spacing?: number
  opacity?: number
}

export function words(text: string, x: number, y: number, type: Type): string {
  const { colour, size, family = SANS, weight = 600, anchor = 'start', spacing = 0 } = type
  // The font family stands in single quotes because the font lists contain double quotes
  // themselves.
  return `<text x="${x}" y="${y}" fill="${colour}" font-size="${size}" font-family='${family}' font-weight="${weight}" text-anchor="${anchor}" letter-spacing="${spacing}" opacity="${type.opacity ?? 1}">${escaped(text)}</text>`
}

/** Characters below each other, as printed on tea tins. */
export const column = (text: string, x: number, y: number, type: Type): string =>
  [...text]
    .map((letter, row) =>
      words(letter, x, y + row * type.size * 1.15, { ...type, anchor: 'middle' }),
    )
    .join('')
