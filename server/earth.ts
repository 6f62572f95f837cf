/** A position in degrees; tables hold it as numbers or texts. */
export interface Place {
  lat: number
  lng: number
}

/** Metres along the surface of the earth. */
export function distance(from: Place, to: { lat?: unknown; lng?: unknown }): number {
  const radians = (degrees: unknown) => (Number(degrees) * Math.PI) / 180
  const [a, b] = [radians(from.lat), radians(to.lat)]
  const half = (angle: number) => Math.sin(angle / 2) ** 2
  const arc = half(b - a) + Math.cos(a) * Math.cos(b) * half(radians(to.lng) - radians(from.lng))
  return Math.round(2 * 6_371_000 * Math.asin(Math.sqrt(arc)))
}
