/*
 * Answers a link whose two texts, once deciphered, name an order and a token; the order must
 * belong to the user of that token. A GET shows a confirm button, and the POST it sends marks the
 * waiting parts as done. Both requests pass the same checks first.
 */
import { html } from 'hono/html'
import { decipher, OPENING_KEY } from '@/rules/cipher'
import { isOpenProduct } from '@/rules/order/order'
import { outsidePage, POSTS_MESSAGES } from '../../outside'
import { tokens } from '../../people'
import type { Call } from '../../platform'
import { orderRecord } from './orderRecord'
import { orders } from '../../tables/order/orders'
import { isWaiting, partStates, whyHeld } from '../../tables/order/orderState'

const read = (text: string) => decipher(text, process.env.VITE_OPENING_KEY ?? OPENING_KEY)

/** The page of the web site where a buyer opens the account that he has bought. */
export async function openingPage(call: Call): Promise<Response> {
  const { rows, text, request } = call
  const [orderId, token] = await Promise.all([read(text('o')), read(text('t'))])
  const uid = rows(tokens).find((row) => row.token === token)?.uid
  const order = rows(orders).find((each) => String(each.id) === orderId && each.uid === uid)
  const page = (content: ReturnType<typeof html>) =>
    outsidePage('开通产品', content, POSTS_MESSAGES)
  if (!uid || !order || !isOpenProduct(orderRecord(order, call)))
    return page(html`<p>链接已失效，请从订单重新打开</p>`)
  const waiting = order.deliverList!.filter(isWaiting)
  // One held part stops the whole page ahead of the POST branch, so no part is opened while
  // another is held back.
  const reason = waiting.map((part) => whyHeld(order, part, call)).find(Boolean)
  if (reason) return page(html`<p>${reason}</p>`)
  if (request.method === 'POST') for (const part of waiting) part.state = partStates.done
  // With nothing left waiting, a GET gets the same answer as a finished POST, so a link opened
  // again changes nothing.
  if (!waiting.length || request.method === 'POST')
    return page(html`<p>已开通，请返回订单查看账号</p>`)
  return page(
    html`<p>${order.products[0]!.title}</p>
      <form method="post">
        <main><button>确认开通</button></main>
      </form>`,
  )
}
