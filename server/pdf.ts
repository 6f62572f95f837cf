/*
 * Writes a one-page PDF by hand, byte for byte. `typeset` turns paragraphs into placed lines,
 * which `pdf` draws together with the pictures, and `assembled` numbers the objects and adds the
 * table of their places. Of each picture only the opacity is used: `readInk` unpacks the PNG for
 * it, and the strokes come out black whatever their colour was.
 */
import { deflateSync, inflateSync } from 'node:zlib'

/** One page of text, with what people have drawn, as a document that every phone opens. */

interface Line {
  text: string
  size: number
  /** From the left edge and from the lower one. */
  x: number
  y: number
}
export interface Drawing {
  /** A picture with a transparent ground. */
  png: Buffer
  x: number
  y: number
  /**
   * In points, as x and y are; the height follows from the picture's proportions.
   */
  width: number
}

/**
 * A4 in points, 72 to the inch.
 */
const WIDTH = 595
const HEIGHT = 842
const MARGIN = 64

/** Texts from the top down; they break where the page ends. */
export function typeset(paragraphs: [text: string, size: number, gap?: number][]): Line[] {
  // PDF counts upwards from the lower edge, so y shrinks from line to line and is shared by all
  // paragraphs. With size 20 and the usual gap, the first line stands at 778 - 8 - 32 = 738.
  let y = HEIGHT - MARGIN
  return paragraphs.flatMap(([text, size, gap = 8]) => {
    y -= gap
    // The width is told in signs of full width: at size 14, 467 / 14 leaves room for 33 of them.
    return broken(text, (WIDTH - 2 * MARGIN) / size).map((part) => {
      y -= size * 1.6
      return { text: part, size, x: MARGIN, y }
    })
  })
}

const isNarrow = (sign: string) => sign.charCodeAt(0) < 128
/** What never begins a line. */
const CLOSING = '，。；：、）'

/**
 * Widths are estimated, a narrow sign as half a wide one. A closing mark that no longer fits stays
 * on its line and juts out a little, and the next other sign begins the new one.
 */
function broken(text: string, longest: number): string[] {
  const lines = ['']
  let length = 0
  for (const sign of text) {
    length += isNarrow(sign) ? 0.5 : 1
    if (length > longest && !CLOSING.includes(sign)) {
      lines.push('')
      length = 1
    }
    lines[lines.length - 1] += sign
  }
  return lines
}

/**
 * The encoding of F1 reads UTF-16 with the high byte first, hence the swap: "中" becomes 4e2d.
 */
const hex = (text: string) => Buffer.from(text, 'utf16le').swap16().toString('hex')

/** Latin letters come from a font of their own: the Chinese one lacks them on some phones. */
const shown = (run: string, size: number) =>
  isNarrow(run)
    ? `/F2 ${size} Tf <${Buffer.from(run).toString('hex')}> Tj`
    : `/F1 ${size} Tf <${hex(run)}> Tj`

const written = ({ text, size, x, y }: Line) => {
  // Splits the text where its font changes, so the first sign of a run speaks for the whole run.
  // Each `Tj` goes on where the one before has ended.
  const runs = text.match(/[ -~]+|[^ -~]+/g) ?? []
  return `BT ${x} ${y.toFixed(1)} Td ${runs.map((run) => shown(run, size)).join(' ')} ET`
}

export function pdf(lines: Line[], drawings: Drawing[] = []): Buffer {
  const objects: (string | Buffer)[] = []
  const add = (content: string | Buffer) => objects.push(content)
  const stream = (head: string, content: Buffer) =>
    Buffer.concat([
      Buffer.from(`<< ${head} /Length ${content.length} >> stream\n`),
      content,
      Buffer.from('\nendstream'),
    ])
  // Refused pictures drop out before anything is numbered, so the indexes below have no holes.
  const ink = drawings.flatMap((drawing) => {
    const mask = readInk(drawing.png)
    return mask ? { ...drawing, ...mask } : []
  })

  // An object's number is its place in the order of `add`, and the references are written out by
  // hand: 1 to 7 are fixed, pictures follow from 8. Another object in between would shift them
  // all.
  add('<< /Type /Catalog /Pages 2 0 R >>')
  add('<< /Type /Pages /Kids [3 0 R] /Count 1 >>')
  const pictures = ink.map((_, index) => `/I${index} ${8 + index * 2} 0 R`).join(' ')
  add(
    `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${WIDTH} ${HEIGHT}] /Contents 4 0 R /Resources << /Font << /F1 5 0 R /F2 7 0 R >> /XObject << ${pictures} >> >> >>`,
  )
  // An image fills a unit square, which `cm` stretches: 300 by 100 pixels at width 150 become 50.0
  // high.
  const placed = ink.map(
    ({ x, y, width, pixels: [wide, high] }, index) =>
      `q ${width} 0 0 ${((width * high) / wide).toFixed(1)} ${x} ${y.toFixed(1)} cm /I${index} Do Q`,
  )
  add(stream('', Buffer.from([...lines.map(written), ...placed].join('\n'))))
  // A font that readers bring themselves: the document stays small.
  add(
    '<< /Type /Font /Subtype /Type0 /BaseFont /STSong-Light /Encoding /UniGB-UTF16-H /DescendantFonts [6 0 R] >>',
  )
  add(
    '<< /Type /Font /Subtype /CIDFontType0 /BaseFont /STSong-Light /CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 4 >> /DW 1000 /W [1 95 500] /FontDescriptor << /Type /FontDescriptor /FontName /STSong-Light /Flags 6 /FontBBox [-25 -254 1000 880] /ItalicAngle 0 /Ascent 880 /Descent -120 /CapHeight 880 /StemV 93 >> >>',
  )
  add('<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>')
  ink.forEach(({ pixels: [wide, high], alpha }, index) => {
    const gray = '/Type /XObject /Subtype /Image /ColorSpace /DeviceGray /BitsPerComponent 8'
    // A single black pixel, stretched over the whole area and seen through the mask that follows
    // it: picture 0 is objects 8 and 9, picture 1 is 10 and 11.
    add(stream(`${gray} /Width 1 /Height 1 /SMask ${9 + index * 2} 0 R`, Buffer.from([0])))
    add(stream(`${gray} /Width ${wide} /Height ${high} /Filter /FlateDecode`, deflateSync(alpha)))
  })
  return assembled(objects)
}

function assembled(objects: (string | Buffer)[]): Buffer {
  const parts = [Buffer.from('%PDF-1.5\n')]
  let length = parts[0]!.length
  const places = objects.map((content, index) => {
    // Counted in bytes, not signs, since readers jump to these places; the first object lies at 9,
    // right after the header. Each entry must be exactly 20 bytes long.
    const place = length
    const part = Buffer.concat([
      Buffer.from(`${index + 1} 0 obj\n`),
      Buffer.from(content),
      Buffer.from('\nendobj\n'),
    ])
    parts.push(part)
    length += part.length
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  const size = objects.length + 1
  parts.push(
    Buffer.from(
      `xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}trailer << /Size ${size} /Root 1 0 R >>\nstartxref\n${length}\n%%EOF`,
    ),
  )
  return Buffer.concat(parts)
}

/** In pixels: a small file can claim to hold a picture without end. */
const LARGEST = 16_000_000

/** How opaque each pixel of a picture is, or nothing when it is another kind than browsers draw. */
function readInk(png: Buffer): { pixels: [number, number]; alpha: Buffer } | undefined {
  const header = png.indexOf('IHDR')
  // Only 8 bits per channel with red, green, blue and alpha pass; the loops below count on four
  // bytes per pixel.
  if (header < 0 || png[header + 12] !== 8 || png[header + 13] !== 6) return undefined
  const [wide, high] = [png.readUInt32BE(header + 4), png.readUInt32BE(header + 8)]
  if (wide * high > LARGEST) return undefined
  // Each row has one byte more, which names its filter. Inflating throws as soon as the data
  // yields more than the header promised.
  const maxOutputLength = (wide * 4 + 1) * high
  const rows = inflateSync(Buffer.concat(chunks(png, 'IDAT')), { maxOutputLength })
  const alpha = Buffer.alloc(wide * high)
  // The first row has none above it, which counts as zeros.
  let above = Buffer.alloc(wide * 4)
  for (let y = 0; y < high; y++) {
    const start = y * (wide * 4 + 1)
    const row = unfiltered(rows[start]!, rows.subarray(start + 1, start + 1 + wide * 4), above)
    for (let x = 0; x < wide; x++) alpha[y * wide + x] = row[x * 4 + 3]!
    above = row
  }
  return { pixels: [wide, high], alpha }
}

function chunks(png: Buffer, kind: string): Buffer[] {
  const found: Buffer[] = []
  for (let at = 8; at < png.length;) {
    const length = png.readUInt32BE(at)
    if (png.toString('latin1', at + 4, at + 8) === kind)
      found.push(png.subarray(at + 8, at + 8 + length))
    // Besides its data, a chunk has 12 bytes: length, kind and checksum, four each. The first one
    // follows the signature of 8.
    at += length + 12
  }
  return found
}

/** Each byte of a row is kept as its distance from one that its neighbours foretell. */
function unfiltered(filter: number, row: Buffer, above: Buffer): Buffer<ArrayBuffer> {
  const plain = Buffer.alloc(row.length)
  for (let index = 0; index < row.length; index++) {
    // Four bytes back is the same channel of the pixel to the left; before the first pixel it
    // counts as 0.
    const left = plain[index - 4] ?? 0
    const up = above[index]!
    const corner = above[index - 4] ?? 0
    const foretold = [0, left, up, (left + up) >> 1, paeth(left, up, corner)][filter]!
    // The buffer keeps the sum modulo 256, as PNG wants it: 200 + 100 is stored as 44.
    plain[index] = row[index]! + foretold
  }
  return plain
}

/**
 * Picks the neighbour nearest to the guess; on a tie left goes before up, and up before corner.
 * For 10, 20 and 12 the guess is 18, the distances are 8, 2 and 6, and 20 wins.
 */
function paeth(left: number, up: number, corner: number): number {
  const guess = left + up - corner
  const [a, b, c] = [left, up, corner].map((value) => Math.abs(guess - value))
  return a! <= b! && a! <= c! ? left : b! <= c! ? up : corner
}
