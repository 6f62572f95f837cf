import type { Tile } from '@/records/block'

const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

/** Tiles in rows on pages, as a template's author laid them out; what is nothing of the kind falls out. */
export const tilePages = (pages: unknown): Tile[][][] =>
  list(pages).map((rows) =>
    list(rows).map((tiles) =>
      list(tiles).filter((tile): tile is Tile => !!tile && typeof tile === 'object'),
    ),
  )
