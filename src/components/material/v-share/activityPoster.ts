/*
 * Paints the share poster of a product or broadcast. activityPoster loads the pictures first and
 * answers a message for the user if a needed one is missing; otherwise it draws from the
 * background up, so the order of the calls decides what covers what. offer and broadcast fill the
 * same area of the card and return the height at which the title goes on.
 */
import { storedConfig } from '@/app/config'
import {
  drawCard,
  drawInside,
  drawPoster,
  drawRound,
  linesOf,
  loadPicture,
  write,
  writeRow,
  type Pen,
  type Piece,
} from '@/components/base/poster/drawing'
import type { Loose } from '@/records/loose'
import type { Product } from '@/records/product'
import type { User } from '@/records/user'
import { activities } from '@/rules/activity/activities'
import { same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'

/** What can be shared with a poster: a product, or a live broadcast with its cover. */
export interface Shared extends Partial<Product> {
  /**
   * Having this picture is what marks the poster as live; it also goes before the product's own
   * pictures.
   */
  share_img?: string
  /** Who broadcasts, and when it starts. */
  anchor_name?: string
  month?: string
  hour?: string
}

const LIVE = 6

/** The line under the sharer's name, by what he shares. */
const invitations: Record<number, string> = {
  0: '给你推荐了一个好东西',
  [activities.community.type]: '邀请您参与社区团购',
  [activities.seckill.type]: '邀请您参与限时秒杀',
  [activities.group.type]: '邀请您参与拼团',
  [activities.newcomers.type]: '邀请您参与新客特价',
  [activities.bargain.type]: '邀请您参与砍价',
}

const WIDTH = 400
const HEIGHT = 595
const SALE = '#FD3B31'

interface Content {
  product: Shared
  user?: User
  /** Address of the picture with the code that leads here. */
  codeUrl: string
  /**
   * Picks the invitation and the group colours, and together with share_img the broadcast layout.
   */
  aType?: Loose
}

/** The path of the poster's picture, or why there is none. */
export async function activityPoster(content: Content): Promise<{ path: string } | string> {
  const { product, user, codeUrl, aType } = content
  const pic = product.share_img || product.images?.[0] || product.pic
  const [goods, code, avatar] = await Promise.all([
    loadPicture(pic),
    loadPicture(codeUrl),
    loadPicture(user?.avatar || String(storedConfig().CONFIG_PROJECT_LOGO ?? '')),
  ])
  if (!code) return '二维码生成失败'
  // Only a picture that was named and didn't load stops the poster; a product without any is drawn
  // with that space left empty.
  if (pic && !goods) return '图片加载失败，请重试'
  const isGroup = same(aType, activities.group.type)
  const isLive = !!product.share_img

  const path = await drawPoster(WIDTH, HEIGHT, (pen) => {
    pen.fillStyle = isGroup ? groupColours(pen) : '#f6f6f6'
    pen.fillRect(0, 0, WIDTH, HEIGHT)
    if (isLive) liveBadge(pen)
    if (avatar) drawRound(pen, avatar, 15, 15, 50)
    write(pen, user?.nickName ?? '', 80, 35, 18, isGroup ? '#fff' : '#333')
    // A missing aType becomes NaN, finds no invitation, and the line is left out.
    const invitation = isLive && same(aType, LIVE) ? '邀请您观看直播' : invitations[Number(aType)]
    if (invitation) write(pen, invitation, 80, 58, 14, isGroup ? '#fff' : '#999')

    drawCard(pen, [15, 80, 370, 500], 10)
    if (goods) drawInside(pen, goods, [30, 95, 340, 340])
    pen.drawImage(code, 250, 445, 120, 120)
    // A live cover with another aType keeps the badge but shows the price.
    const top = isLive && same(aType, LIVE) ? broadcast(pen, product) : offer(pen, product)
    linesOf(product.title ?? '', [14, 12], 27).forEach((line, index) =>
      write(pen, line, 30, top + index * 22, 15, '#333'),
    )
  })
  return path ? { path } : '海报生成失败，请重试'
}

function groupColours(pen: Pen) {
  const colours = pen.createLinearGradient(0, 0, WIDTH, HEIGHT)
  colours.addColorStop(0, '#ff6a3d')
  colours.addColorStop(1, '#f0263c')
  return colours
}

function liveBadge(pen: Pen) {
  pen.fillStyle = SALE
  pen.beginPath()
  pen.roundRect(333, 30, 50, 28, 6)
  pen.fill()
  write(pen, '直播', 343, 49, 15, '#fff')
}

const amount = (value: Loose | undefined) => yuan(cents(value))

/** The price. Answers where the title begins. */
function offer(pen: Pen, { mode, integral, salePrice, marketPrice }: Shared): number {
  const row: Piece[] = same(mode, 2)
    ? [
        [String(integral || 0), 20, SALE],
        ['积分', 14, SALE],
      ]
    : []
  // With mode 2, integral 100 and a sale price the row reads 100, 积分, +￥, price; with no points
  // before it, the sign is a plain ￥.
  if (salePrice) row.push([row.length ? '+￥' : '￥', 14, SALE], [amount(salePrice), 20, SALE])
  // The market price appears only when it is above the sale price, compared in cents.
  if (!same(mode, 2) && cents(marketPrice) > cents(salePrice))
    row.push([`￥${amount(marketPrice)}`, 14, '#999', true])
  writeRow(pen, 30, 470, row)
  return 505
}

/** Who broadcasts and when. Answers where the title begins. */
function broadcast(pen: Pen, { anchor_name = '', month = '', hour = '' }: Shared): number {
  const lines = linesOf(`${anchor_name}的直播间`, [11, 11])
  lines.forEach((line, index) => write(pen, line, 30, 466 + index * 24, 18, '#333'))
  // One line of name puts the start time at 490 and the title at 520; two lines move them to 514
  // and 544.
  const start = 466 + lines.length * 24
  write(pen, `${month}${hour}开播`, 30, start, 14, '#999')
  return start + 30
}
