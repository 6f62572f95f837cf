import type { Platform } from './platform'

/** What a person can do for the other side: a row for each record that waits, a step for each answer. */
export interface Role {
  title: string
  rows: (platform: Platform) => { text: string; steps: Record<string, () => void> }[]
}

const escaped = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** What a row says, as a form sends it back. */
const inLine = (text: string) => text.replace(/\s+/g, ' ').trim()

const style = `body{max-width:760px;margin:0 auto;padding:24px;background:#f4f5f7;color:#222;font:15px/1.6 system-ui}
h1{font-size:22px}h2{margin:28px 0 8px;font-size:16px;color:#036eb7}
form{display:flex;flex-wrap:wrap;gap:8px;align-items:center;margin:8px 0;padding:12px 16px;border-radius:12px;background:#fff}
form span{flex:1;min-width:200px}button{padding:6px 14px;border:0;border-radius:16px;background:#036eb7;color:#fff}
input,select{padding:6px;border:1px solid #ccc;border-radius:8px;font:inherit}p{color:#888}`

/** The page of those who play the store, the courier or a bad network. */
export function backstagePage(platform: Platform, notice = ''): string {
  const roles = platform.roles.map((role, number) => {
    const rows = role.rows(platform).map(({ text, steps }) => {
      const buttons = Object.keys(steps).map(
        (step) => `<button name="step" value="${escaped(step)}">${escaped(step)}</button>`,
      )
      return `<form method="post"><input type="hidden" name="role" value="${number}"><input type="hidden" name="row" value="${escaped(inLine(text))}"><span>${escaped(text)}</span>${buttons.join('')}</form>`
    })
    return `<h2>${escaped(role.title)}</h2>${rows.join('') || '<p>没有等待处理的记录</p>'}`
  })
  const faults = platform.faults.map(
    ({ path, kind }, index) =>
      `<form method="post"><span>${escaped(path)}：${escaped(kind)}</span><button name="mend" value="${index}">恢复</button></form>`,
  )
  const paths = [...platform.servedPaths].map((path) => `<option value="${escaped(path)}">`)
  return `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>后台</title><style>${style}</style>
<h1>另一侧的操作</h1>${notice && `<p role="alert">${escaped(notice)}</p>`}${roles.join('')}
<h2>让一个接口出问题</h2>${faults.join('')}
<form method="post"><input name="path" list="paths" placeholder="/api/…" size="32" required><datalist id="paths">${paths.join('')}</datalist>
<select name="kind"><option value="slow">很慢（3秒）</option><option value="fail">出错</option><option value="refuse">拒绝</option><option value="rejected">登录失效</option><option value="silent">不回答，也不处理</option><option value="lost">已处理，但回答丢失</option></select><button>设置</button></form></html>`
}

/**
 * Does what a button of the page asked for, and answers why it can't be done: a colleague may have dealt
 * with the record since the page was opened.
 */
export function backstageStep(platform: Platform, asked: Record<string, string>): string {
  const { role, row, step, mend, path, kind } = asked
  if (step) {
    const rows = platform.roles[Number(role)]?.rows(platform) ?? []
    const found = rows.find(({ text, steps }) => inLine(text) === row && Object.hasOwn(steps, step))
    if (!found) return `“${row}”已有变化，没有执行“${step}”`
    found.steps[step]!()
  } else if (mend) platform.faults.splice(Number(mend), 1)
  else if (path) platform.faults.push({ path, kind: kind as 'slow' })
  return ''
}
