import { encodeQR } from 'qr'
import { sheet } from './draw'

/** The code whose text is written in the picture's name; any phone reads it. */
export function code(name: string): string {
  const drawing = encodeQR(Buffer.from(name, 'base64url').toString(), 'svg', { border: 3 })
  const squares = drawing.replace(
    '<svg',
    '<svg width="300" height="300" shape-rendering="crispEdges"',
  )
  return sheet(300, 300, `<path d="M0 0h300v300H0z" fill="#fff"/>${squares}`)
}
