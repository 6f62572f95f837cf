import {
  drawCard,
  drawFilling,
  drawPoster,
  drawRound,
  linesOf,
  loadPicture,
  write,
} from '../../base/poster/drawing'

interface Poster {
  title: string
  cover: string
  code: string
  avatar: string
  logo: string
  company: string
  sharer: string
}

/** Where a portrait or logo is missing. */
const GREY = '#e3e6ea'

/** Two lines hold 44 characters; of a longer title its beginning. */
export const titleLines = (title: string): string[] =>
  linesOf(title, [22, [...title].length > 44 ? 20 : 22], 44)

/** Draws a material with its code; answers the picture's path, or nothing without a code to scan. */
export async function drawMaterial(poster: Poster): Promise<string | undefined> {
  const { title, company, sharer } = poster
  const addresses = [poster.cover, poster.avatar, poster.code, poster.logo]
  const [cover, avatar, code, logo] = await Promise.all(addresses.map(loadPicture))
  if (!code) return undefined
  return drawPoster(400, 550, (pen) => {
    const round = (picture: HTMLImageElement | undefined, x: number, y: number, size: number) => {
      if (picture) return drawRound(pen, picture, x, y, size)
      pen.fillStyle = GREY
      pen.beginPath()
      pen.arc(x + size / 2, y + size / 2, size / 2, 0, 2 * Math.PI)
      pen.fill()
    }
    drawCard(pen, [0, 0, 400, 550], 20, () => {
      if (cover) drawFilling(pen, cover, [20, 70, 360, 300])
      titleLines(title).forEach((line, index) => write(pen, line, 20, 400 + 22 * index, 16, '#333'))
      pen.drawImage(code, 305, 450, 80, 80)
      write(pen, company, 65, 44, 16, '#999')
      write(pen, `${sharer}分享`, 110, 480, 16, '#000')
      write(pen, '识别二维码查看详情', 110, 505, 12, '#8E97A4')
      round(avatar, 20, 450, 76)
      round(logo, 20, 20, 34)
    })
  })
}
