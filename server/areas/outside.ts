import { generateCookie, getCookie } from 'hono/cookie'
import { html } from 'hono/html'
import { messageButtons, outsidePage, POSTS_MESSAGES } from '../outside'
import { people, tokens } from '../people'
import { area } from '../platform'
import { setups } from '../setups'
import { openingPage } from '../steps/order/openProducts'

const act = (eventName: string, data: object) => ({ type: 'function', eventName, data })
const jump = (url: string, type = 'navigateTo') => act('jumpUrl', { url, type })

/** The platform's other web sites, as far as the app opens them. */
export default area(({ get, post, platform }) => {
  const uidOf = (token = '') => platform.rows(tokens).find((row) => row.token === token)?.uid
  // An unknown token gives an undefined uid, which matches no person, so the greeting falls back
  // to 访客.
  const visitor = (token = '') =>
    platform.rows(people).find(({ id }) => id === uidOf(token))?.nickName ?? '访客'

  function toTry(uid = 0) {
    const links = setups.flatMap(({ toTry }) => Object.entries(toTry ?? {}))
    return Object.fromEntries(
      links.flatMap(([text, link]) => {
        // A link is either a fixed route or a function of the platform and the uid, which is 0
        // without a known token. An empty route drops its button. If two setups use the same text,
        // the later one wins in Object.fromEntries.
        const route = typeof link === 'string' ? link : link(platform, uid)
        return route ? [[text, jump(route)]] : []
      }),
    )
  }

  platform.app.get('/outside/module/product/pay/pay', ({ req }) =>
    outsidePage(
      '支付成功',
      html`<p>订单${req.query('orderId') ?? ''}已支付</p>
        ${messageButtons({ 查看订单: jump('/mine/order/order', 'redirectTo'), 回到首页: jump('/pages/index/index', 'switchTab') })}`,
      POSTS_MESSAGES,
    ),
  )

  platform.app.get('/outside/module/more', ({ req }) =>
    outsidePage('更多页面', messageButtons(toTry(uidOf(req.query('token')))), POSTS_MESSAGES),
  )

  platform.app.get('/outside/module/*', ({ req }) => {
    const share = { title: '一片好茶的旅程', imageUrl: '', path: '/pages/shop/index' }
    // The query is cut off first, so a token in it does not travel with the shared article. The
    // rest must be encoded because it becomes one parameter within another page's address.
    const path = encodeURIComponent(req.url.split('?')[0]!)
    const title = encodeURIComponent(share.title)
    return outsidePage(
      req.query('title') ?? '网页模块',
      html`<p>租户 ${req.query('appId') ?? '未知'}，${visitor(req.query('token'))}，您好</p>
        ${messageButtons({
          打开收货地址: jump('/mine/address/address'),
          以商城替换所有页面: jump('/pages/shop/index', 'reLaunch'),
          去首页: jump('/pages/index/index', 'switchTab'),
          改标题和分享卡片: [
            act('setPageTitle', { title: '春茶上市' }),
            act('setShareDate', share),
          ],
          分享这篇文章: jump(
            `/pages/webShare/webShare?title=${title}&path=${path}&shareType=1&id=1`,
          ),
        })}`,
      POSTS_MESSAGES,
    )
  })

  platform.app.get('/outside/prescription', ({ req }) =>
    outsidePage('处方服务', html`<p>订单 ${req.query('orderId') ?? ''} 的处方由合作医院开具</p>`),
  )

  get('/outside/h5/pages/openMerchant/index', openingPage)
  post('/outside/h5/pages/openMerchant/index', openingPage)

  platform.app.get('/outside/h5/*', ({ req }) =>
    outsidePage('网上商城', html`<p>${req.path}</p>`, POSTS_MESSAGES),
  )

  platform.app.get('/outside/store-manager', ({ req }) =>
    outsidePage(
      '店长管理',
      html`<p>${visitor(req.query('token'))}，您好</p>
        <p>${req.query('orderId') ? `正在处理订单 ${req.query('orderId')}` : '今日暂无待办'}</p>`,
      POSTS_MESSAGES,
    ),
  )

  // The messaging platform's page where a browser signs in: it comes back with a code.
  platform.app.get('/outside/authorize', (context) => {
    const { req } = context
    // A browser that comes back keeps its account, so the codes it gets begin alike and differ
    // only in the new id after the dot.
    const account = getCookie(context, 'account') ?? `web-${crypto.randomUUID()}`
    const asked = req.query('redirect_uri') ?? ''
    // new URL throws on text that it cannot parse, hence the test and the local address in its
    // place.
    const back = new URL(URL.canParse(asked) ? asked : 'http://localhost/')
    back.searchParams.set('state', req.query('state') ?? '')
    back.searchParams.set('code', `${account}.${platform.newId()}`)
    const isHere = /^https?:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/.test(back.origin)
    const page = outsidePage(
      '授权登录',
      html`<p>允许网页使用你的昵称和头像</p>
        <main>${isHere ? html`<a href="${back.href}">允许</a>` : '未知的网页'}</main>`,
    )
    page.headers.append('set-cookie', generateCookie('account', account, { httpOnly: true }))
    return page
  })
})
