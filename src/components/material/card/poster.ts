/*
 * Loads the background and the code side by side, then paints a 590 by 736 picture in layers,
 * later ones over earlier ones. Without a background the plain fill stays as the ground.
 */
import type { Card } from '@/records/card'
import { public as settings } from '@/utils/request'
import { drawCard, drawPoster, loadPicture, write } from '../../base/poster/drawing'

/** Draws a card with the code that opens it; nothing without a code to scan. */
export async function drawBusinessCard(
  { msg = '', realName = '', companyName = '', job = '' }: Card,
  codeUrl: string,
): Promise<string | undefined> {
  const addresses = [`${settings.picUrls}card/poster_bg.png`, codeUrl]
  const [ground, code] = await Promise.all(addresses.map(loadPicture))
  if (!code) return undefined
  return drawPoster(590, 736, (pen) => {
    pen.fillRect(0, 0, 590, 736)
    if (ground) pen.drawImage(ground, 0, 0, 590, 736)
    pen.textAlign = 'center'
    write(pen, `“${msg}”`, 295, 70, 30, '#fff')
    pen.textAlign = 'left'
    write(pen, realName, 133, 490, 32, '#fff')
    write(pen, companyName, 133, 530, 20, '#fff')
    write(pen, job, 133, 570, 20, '#fff')
    // The code sits 10 px inside its card on each side: 133 + 10 = 143, and 304 + 20 = 324.
    drawCard(pen, [133, 100, 324, 324], 16, () => pen.drawImage(code, 143, 110, 304, 304))
  })
}
