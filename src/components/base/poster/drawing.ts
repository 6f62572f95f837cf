import { fetchPicture } from '@/kit/media'
import { topPage } from '@/kit/pages'

/**
 * Posters are drawn on a canvas that nobody sees and come out as a picture file. Positions are those
 * of the poster's own pixels; it is drawn larger, so that phones show it sharp.
 */
const SCALE = 3

export type Pen = CanvasRenderingContext2D

/** Draws a poster; answers the path of its picture, or nothing when it could not be made. */
export async function drawPoster(
  width: number,
  height: number,
  draw: (pen: Pen) => void,
  scale = SCALE,
): Promise<string | undefined> {
  const canvas = document.createElement('canvas')
  canvas.width = width * scale
  canvas.height = height * scale
  const pen = canvas.getContext('2d')
  if (!pen) return undefined
  pen.scale(scale, scale)
  try {
    draw(pen)
    const file = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
    return file ? URL.createObjectURL(file) : undefined
  } catch (error) {
    console.warn('the poster could not be drawn', error)
    return undefined
  }
}

/** A picture to draw with, or nothing when it cannot be had. What it is for ends with its page. */
export function loadPicture(address?: string): Promise<HTMLImageElement | undefined> {
  const picture = decoded(address)
  return topPage()?.whileOpen(picture) ?? picture
}

async function decoded(address?: string): Promise<HTMLImageElement | undefined> {
  if (!address) return undefined
  let path = ''
  try {
    const answer = await fetchPicture(address)
    if (!answer.ok) return undefined
    path = URL.createObjectURL(await answer.blob())
    const picture = Object.assign(new Image(), { src: path })
    await picture.decode()
    return picture
  } catch {
    return undefined
  } finally {
    URL.revokeObjectURL(path)
  }
}

/** Writes one line; x and y are the left end of its baseline. */
export function write(
  pen: Pen,
  text: string,
  x: number,
  y: number,
  size: number,
  colour: string,
  weight: 'normal' | 'bold' = 'normal',
) {
  pen.font = `${weight} ${size}px "PingFang SC", "Noto Sans CJK SC", "Microsoft YaHei", sans-serif`
  pen.fillStyle = colour
  pen.fillText(text, x, y)
}

export type Piece = [text: string, size: number, colour: string, struck?: boolean]

/** Writes pieces of different sizes one after the other on one baseline. */
export function writeRow(pen: Pen, x: number, y: number, pieces: Piece[]) {
  for (const [text, size, colour, isStruck] of pieces) {
    write(pen, text, x, y, size, colour)
    const { width } = pen.measureText(text)
    if (isStruck) pen.fillRect(x, y - size * 0.36, width, 1)
    x += width + 5
  }
}

/** The lines of a text by their numbers of characters; a text that goes on after them ends in "...". */
export function linesOf(text: string, lengths: number[], longest = Infinity): string[] {
  const signs = [...text]
  const lines = lengths.map((length) => signs.splice(0, length).join('').trim()).filter(Boolean)
  if ([...text].length > longest) lines[lines.length - 1] += '...'
  return lines
}

/** Fills a white card; what `draw` draws stays inside it. */
export function drawCard(
  pen: Pen,
  [x, y, width, height]: [number, number, number, number],
  radius: number,
  draw: () => void = () => {},
) {
  pen.save()
  pen.beginPath()
  pen.roundRect(x, y, width, height, radius)
  pen.fillStyle = '#fff'
  pen.fill()
  pen.clip()
  draw()
  pen.restore()
}

/** The whole picture in the middle of a box. */
export function drawInside(
  pen: Pen,
  picture: HTMLImageElement,
  [x, y, width, height]: [number, number, number, number],
) {
  const scale = Math.min(width / picture.width, height / picture.height)
  const [wide, high] = [picture.width * scale, picture.height * scale]
  pen.drawImage(picture, x + (width - wide) / 2, y + (height - high) / 2, wide, high)
}

/** The middle of a picture, as much of it as fills the box. */
export function drawFilling(
  pen: Pen,
  picture: HTMLImageElement,
  [x, y, width, height]: [number, number, number, number],
) {
  const scale = Math.max(width / picture.width, height / picture.height)
  const [wide, high] = [picture.width * scale, picture.height * scale]
  pen.save()
  pen.beginPath()
  pen.rect(x, y, width, height)
  pen.clip()
  pen.drawImage(picture, x + (width - wide) / 2, y + (height - high) / 2, wide, high)
  pen.restore()
}

/** A picture in a circle. */
export function drawRound(
  pen: Pen,
  picture: HTMLImageElement,
  x: number,
  y: number,
  diameter: number,
) {
  drawCard(pen, [x, y, diameter, diameter], diameter / 2, () =>
    drawFilling(pen, picture, [x, y, diameter, diameter]),
  )
}
