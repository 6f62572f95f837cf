/*
 * Renders small web pages that are shown inside the app and talk to it through `postMessage`. A
 * caller passes `outsidePage` a title, content such as `messageButtons` makes, and a script;
 * `POSTS_MESSAGES` is the script that brings those buttons to life.
 */
import { html, raw } from 'hono/html'

type Content = ReturnType<typeof html>

const style = raw(`
  * { box-sizing: border-box; margin: 0 }
  body { padding: 28px 20px; background: #f6f7f9; color: #1d2129;
    font: 15px/1.6 -apple-system, 'PingFang SC', 'Noto Sans CJK SC', 'Microsoft YaHei', sans-serif }
  h1 { font-size: 22px }
  p { margin-top: 6px; color: #86909c; font-size: 13px; overflow-wrap: anywhere }
  main { display: grid; gap: 10px; margin-top: 24px }
  button, a { display: block; width: 100%; padding: 13px 16px; border: 0; border-radius: 12px;
    background: #fff; color: #036eb7; font: inherit; text-align: left; text-decoration: none }
  button:active, a:active { opacity: .6 }
`)

/** A web page of the platform's other sites. It tells nobody where its visitors come from. */
export function outsidePage(title: string, content: Content, script = ''): Response {
  // The title is escaped by `html`, while the script goes in as it stands: a `</script>` within it
  // would end the element early.
  const page = html`<!doctype html>
    <html lang="zh-CN">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>${title}</title>
        <style>
          ${style}
        </style>
      </head>
      <body>
        <h1>${title}</h1>
        ${content}
        <script>
          ${raw(script)}
        </script>
      </body>
    </html>`
  return new Response(String(page), {
    headers: { 'content-type': 'text/html;charset=UTF-8', 'referrer-policy': 'no-referrer' },
  })
}

/** Buttons that post their messages to the app around the page. */
export const messageButtons = (messages: Record<string, object | object[]>): Content =>
  html`<main>
    ${Object.entries(messages).map(
      ([text, message]) => html`<button data-message="${JSON.stringify(message)}">${text}</button>`,
    )}
  </main>`

/**
 * Needs the attribute that `messageButtons` writes: `dataset` gives back the unescaped JSON, and
 * clicks on anything without it do nothing. The title is posted once on loading, without waiting
 * for a click.
 */
export const POSTS_MESSAGES = `
  document.addEventListener('click', ({ target }) => {
    const { message } = target.dataset
    if (message) parent.postMessage(JSON.parse(message), '*')
  })
  parent.postMessage(
    { type: 'function', eventName: 'setPageTitle', data: { title: document.title } }, '*')`
