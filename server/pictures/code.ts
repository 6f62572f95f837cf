import { hash } from './colours'
import { sheet, words } from './draw'
import { BLUE } from './marks'

/** A round code as the platform prints them; its number can be typed where there is no camera. */
export function code(number: string): string {
  const rings = [128, 112, 96, 80].map((radius, ring) => {
    const seed = hash(`${number} ${ring}`)
    const dashes = Array.from({ length: 12 }, (_, place) => 4 + ((seed >> place) & 7) * 4)
    return `<circle cx="150" cy="150" r="${radius}" stroke-dasharray="${dashes.join(' ')}"/>`
  })
  return sheet(
    300,
    300,
    `<path d="M0 0h300v300H0z" fill="#fff"/><g fill="none" stroke="#201d1d" stroke-width="9" stroke-linecap="round">${rings.join('')}</g><circle cx="150" cy="150" r="62" fill="${BLUE}"/>${words(number, 150, 162, { colour: '#fff', size: 34, anchor: 'middle' })}`,
  )
}
