/*
 * Loads a contest's picture and its code side by side, draws both with the title on a 400 by 467
 * canvas, and answers with a path or a message to show.
 */
import { drawPoster, linesOf, loadPicture, write } from '@/components/base/poster/drawing'
import type { ContestDetail } from '@/records/contest'

/** The path of a contest's poster, or why there is none. */
export async function contestPoster(
  { fileUrl, pic, title = '' }: Partial<ContestDetail>,
  codeUrl: string,
  userCode = '',
): Promise<{ path: string } | string> {
  const [picture, code] = await Promise.all([loadPicture(fileUrl || pic), loadPicture(codeUrl)])
  // Checked first, so if both pictures fail the message is about the code.
  if (!code) return '二维码生成失败'
  if (!picture) return '图片加载失败，请重试'
  const path = await drawPoster(400, 467, (pen) => {
    pen.fillStyle = '#fff'
    pen.fillRect(0, 0, 400, 467)
    pen.drawImage(picture, 0, 0, 400, 320)
    pen.drawImage(code, 265, 335, 120, 120)
    // Lines stand 22 apart: the first at 375, a second at 397.
    linesOf(title, [15, 15], 31).forEach((line, index) =>
      write(pen, line, 15, 375 + index * 22, 16, '#000'),
    )
    if (!userCode) return
    write(pen, '会员码', 15, 429, 14, '#999')
    write(pen, userCode, 65, 429, 14, '#333')
  })
  return path ? { path } : '海报生成失败，请重试'
}
