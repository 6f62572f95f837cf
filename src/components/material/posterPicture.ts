import { drawPoster, loadPicture, write } from '../base/poster/drawing'

const WIDTH = 670
/** Phones draw no larger pictures, in pixels. */
const LARGEST = 16_000_000

interface Words {
  pic?: string
  name: string
  text: string
  codeUrl: string
}

/** A poster with its sender's words and code below it; answers nothing where one of the pictures can't be had. */
export async function drawSigned({ pic, name, text, codeUrl }: Words): Promise<string | undefined> {
  const [picture, code] = await Promise.all([loadPicture(pic), loadPicture(codeUrl)])
  if (!picture || !code) return undefined
  const end = (WIDTH * picture.height) / picture.width
  const height = end + 180
  const scale = Math.min(3, Math.sqrt(LARGEST / (WIDTH * height)))
  return drawPoster(
    WIDTH,
    height,
    (pen) => {
      pen.fillStyle = '#fff'
      pen.fillRect(0, 0, WIDTH, height)
      pen.drawImage(picture, 0, 0, WIDTH, end)
      write(pen, name, 30, end + 50, 28, '#333', 'bold')
      write(pen, text, 30, end + 100, 28, '#333')
      write(pen, '长按二维码了解更多', 30, end + 140, 22, '#999')
      pen.drawImage(code, 525, end + 25, 130, 130)
    },
    scale,
  )
}
