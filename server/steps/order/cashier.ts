/*
 * Renders the payment page as one self-contained HTML response. The payment's state decides
 * between a form with two buttons and a closing message, and a refusal text overrides both. The
 * inline script sends the form by fetch and swaps in the body of the answer, so the server's next
 * rendering replaces this one without a navigation.
 */
import { html } from 'hono/html'
import { yuan } from '@/rules/money'
import type { Payment } from '../../tables/order/payments'

/**
 * Keyed by the payment's state. The undefined for open is what makes the page show the demo hint
 * in place of a mark and an outcome.
 */
const OUTCOMES = {
  open: undefined,
  paid: { mark: '✓', text: '支付成功', advice: '请返回应用查看订单' },
  cancelled: { mark: '×', text: '已放弃支付', advice: '没有扣款，可以返回应用重新支付' },
}

/**
 * The state is the class of main, so only a paid mark turns green and others keep the grey. The
 * leave button is selected by the value it posts, so renaming that step also loses its style. The
 * sheet sits in the head and survives the script's swap of the body.
 */
const style = html`<style>
  * {
    box-sizing: border-box;
    margin: 0;
  }
  body {
    min-height: 100vh;
    padding: 12vh 24px 32px;
    background: #f6f7f9;
    color: #1d2129;
    font:
      16px/1.5 -apple-system,
      'PingFang SC',
      'Noto Sans CJK SC',
      'Microsoft YaHei',
      sans-serif;
    text-align: center;
  }
  main {
    max-width: 400px;
    margin: 0 auto;
  }
  h1 {
    overflow-wrap: anywhere;
    font-size: 16px;
    font-weight: 400;
  }
  strong {
    display: block;
    margin: 8px 0 4px;
    font-size: 44px;
    line-height: 1.3;
  }
  strong small {
    margin-right: 4px;
    font-size: 24px;
  }
  p {
    color: #86909c;
    font-size: 14px;
  }
  i {
    display: grid;
    place-items: center;
    width: 64px;
    height: 64px;
    margin: 0 auto 16px;
    border-radius: 50%;
    background: #c9cdd4;
    color: #fff;
    font-size: 32px;
    font-style: normal;
  }
  .paid i {
    background: #00b578;
  }
  form {
    display: grid;
    gap: 12px;
    margin-top: 12vh;
  }
  button {
    height: 48px;
    border: 0;
    border-radius: 24px;
    background: #036eb7;
    color: #fff;
    font: inherit;
  }
  button:active {
    opacity: 0.8;
  }
  button[value='leave'] {
    background: none;
    color: #4e5969;
  }
</style>`

/** The acquirer's page, where a person pays or gives up. */
export function cashier(payment: Payment, refusal = ''): Response {
  const { id, key, title, amount, state } = payment
  // With a refusal the mark and the form are both dropped: an open payment then shows its title,
  // its amount and the refusal, with nothing left to press.
  const outcome = OUTCOMES[state]
  // The html tag escapes plain strings such as the title, while nested html fragments go in as
  // markup. In the script, FormData(form) leaves out the pressed button, so its name and value are
  // appended by hand; without them the post would carry no step. A failed fetch leaves the page as
  // it is, ready for another press. Scripts in a document from DOMParser don't run, so the title
  // message isn't posted again after a swap.
  const page = html`<!doctype html>
    <html lang="zh-CN">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>收银台</title>
        ${style}
      </head>
      <body>
        <main class="${state}">
          ${outcome && !refusal ? html`<i>${outcome.mark}</i>` : ''}
          <h1>${title}</h1>
          <strong><small>¥</small>${yuan(amount)}</strong>
          <p>
            ${refusal || (outcome ? `${outcome.text}，${outcome.advice}` : '演示收银台，不会真的扣款')}
          </p>
          ${
            state === 'open' && !refusal
              ? html`<form method="post" action="/outside/cashier">
                  <input type="hidden" name="payment" value="${id}" />
                  <input type="hidden" name="key" value="${key}" />
                  <button name="step" value="pay">确认支付</button>
                  <button name="step" value="leave">放弃支付</button>
                </form>`
              : ''
          }
        </main>
        <script>
          parent.postMessage(
            { type: 'function', eventName: 'setPageTitle', data: { title: document.title } },
            '*',
          )
          // In place: the way back from here leads to the app, not to a form that was sent.
          document.querySelector('form')?.addEventListener('submit', async (event) => {
            event.preventDefault()
            const form = event.target
            const { name, value } = event.submitter
            const body = new URLSearchParams([...new FormData(form), [name, value]])
            const answer = await fetch(form.action, { method: 'POST', body }).catch(() => undefined)
            if (!answer) return
            const page = new DOMParser().parseFromString(await answer.text(), 'text/html')
            document.body.replaceWith(page.body)
          })
        </script>
      </body>
    </html>`
  // The content type must be given, because a Response made from a string defaults to plain text
  // and the browser would show the markup.
  return new Response(String(page), { headers: { 'content-type': 'text/html;charset=UTF-8' } })
}
