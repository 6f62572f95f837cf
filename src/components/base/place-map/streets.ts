import type { Loose } from '@/records/loose'

/**
 * Streets, buildings and parks around a place, in metres from it. No map service stands behind them:
 * they are drawn from the position alone, so that each place has a neighbourhood of its own that looks
 * the same whenever it is seen.
 */

interface Box {
  x: number
  y: number
  width: number
  height: number
}

interface Neighbourhood {
  /** The way that its streets run, in degrees. */
  turn: number
  parks: Box[]
  houses: Box[]
  /** Where the avenues and the lanes cross the two axes. */
  avenues: { x: number[]; y: number[] }
  lanes: { x: number[]; y: number[] }
}

/** How far the drawing reaches to each side. */
export const REACH = 1800
const BLOCK = 150

/** A steady number from 0 to 1 for a spot of the earth. */
function chance(x: number, y: number, salt = 0): number {
  const wave = Math.sin(x * 127.1 + y * 311.7 + salt * 74.7) * 43758.5453
  return wave - Math.floor(wave)
}

export function neighbourhood(lat: Loose, lng: Loose): Neighbourhood {
  const [latitude, longitude] = [Number(lat), Number(lng)]
  // The place among the blocks of the whole earth: near places share their streets.
  const east = longitude * 111_320 * Math.cos((Math.round(latitude) * Math.PI) / 180)
  const south = -latitude * 110_540
  const first = { x: Math.floor((east - REACH) / BLOCK), y: Math.floor((south - REACH) / BLOCK) }
  const steps = Array.from({ length: Math.ceil((2 * REACH) / BLOCK) + 1 }, (_, step) => step)
  const at = (axis: 'x' | 'y', step: number) =>
    Math.round((first[axis] + step) * BLOCK - (axis === 'x' ? east : south))
  const isAvenue = (axis: 'x' | 'y', step: number) => (first[axis] + step) % 4 === 0

  const lines = (avenue: boolean) => {
    const of = (axis: 'x' | 'y') =>
      steps.filter((step) => isAvenue(axis, step) === avenue).map((step) => at(axis, step))
    return { x: of('x'), y: of('y') }
  }
  const blocks = steps.flatMap((column) =>
    steps.map((row) => ({
      spot: [first.x + column, first.y + row] as const,
      x: at('x', column),
      y: at('y', row),
    })),
  )
  const isPark = ([x, y]: readonly [number, number]) => chance(x, y) > 0.9

  return {
    turn: Math.round(chance(Math.round(longitude * 2), Math.round(latitude * 2)) * 50 - 25),
    avenues: lines(true),
    lanes: lines(false),
    parks: blocks
      .filter(({ spot }) => isPark(spot))
      .map(({ x, y }) => ({ x, y, width: BLOCK, height: BLOCK })),
    houses: blocks
      .filter(({ spot }) => !isPark(spot) && chance(...spot, 1) > 0.35)
      .map(({ spot, x, y }) => ({
        x: x + 18 + chance(...spot, 2) * 30,
        y: y + 18 + chance(...spot, 3) * 30,
        width: 40 + chance(...spot, 4) * 44,
        height: 40 + chance(...spot, 5) * 44,
      })),
  }
}
