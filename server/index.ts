import { bodyLimit } from 'hono/body-limit'
import { cors } from 'hono/cors'
import { answersOnce } from './once'
import { Platform, type Area, type Paths, type PlatformOptions } from './platform'

/** In bytes: a megabyte of a film, with its form around it. */
const LARGEST = 1_048_576 + 1024

const areas = import.meta.glob<{ default: Area }>('./areas/**/*.ts', { eager: true })

export function createPlatform(options: PlatformOptions = {}): Platform {
  const platform = new Platform(options)
  platform.app.use(
    '*',
    cors({ origin: '*', allowHeaders: ['appId', 'authorityToken', 'content-type'] }),
  )
  const endsAtLimit = bodyLimit({
    maxSize: LARGEST,
    onError: (context) => context.json({ message: '提交的内容过大，请删减后再试' }, 413),
  })
  platform.app.use('*', (context, next) => {
    const { path } = context.req
    const isForm = context.req.header('content-type')?.startsWith('multipart/')
    // An uploaded file is measured while it arrives.
    return path === '/api/upload' && isForm ? next() : endsAtLimit(context, next)
  })
  platform.app.use('*', async (context, next) => {
    const fault = platform.faults.find(({ path }) => context.req.path === path)
    if (!fault || context.req.method === 'OPTIONS') return next()
    if (fault.times !== undefined && --fault.times <= 0) {
      platform.faults.splice(platform.faults.indexOf(fault), 1)
    }
    switch (fault.kind) {
      case 'slow':
        await new Promise((resolve) => setTimeout(resolve, fault.ms ?? 3000))
        return next()
      case 'answer':
        return context.json({ code: 0, msg: 'success', data: fault.data })
      case 'silent':
        return new Promise<Response>(() => {})
      case 'lost':
        await next()
        context.res = brokenAnswer()
        return
      case 'fail':
        return context.json({ message: fault.message ?? '服务器开小差了，请稍后再试' }, 500)
      case 'refuse':
        return context.json({ code: 500, msg: fault.message ?? '操作失败，请稍后再试', data: null })
      case 'rejected':
        return context.json({ code: 10021, msg: '登录已失效，请重新登录', data: null })
    }
  })
  const isDoneOnce = answersOnce()
  const paths: Paths = {
    get: (path, handle) => platform.serve('GET', path, handle),
    post: (path, handle) => platform.serve('POST', path, handle),
    put: (path, handle) => platform.serve('PUT', path, handle),
    once: (path, handle) => paths.post(path, isDoneOnce(handle)),
    getOnce: (path, handle) => paths.get(path, isDoneOnce(handle)),
    putOnce: (path, handle) => paths.put(path, isDoneOnce(handle)),
    createOnce: (path, handle) => {
      const create = isDoneOnce(handle)
      paths.post(path, (call) => (call.data.id || call.data.code ? handle(call) : create(call)))
    },
    platform,
  }
  for (const file of Object.values(areas)) file.default(paths)
  platform.app.notFound((context) => {
    const path = `${context.req.method} ${context.req.path}`
    if (platform.notesCalls) platform.unknownPaths.push(path)
    console.error(`stand-in server: nobody built ${path}`)
    return context.json({ message: `stand-in server: nobody built ${path}` }, 404)
  })
  platform.app.onError((error, context) => {
    // A "%" that stands for nothing.
    if (error instanceof URIError) return context.json({ message: '地址有误' }, 400)
    console.error(`stand-in server: ${context.req.method} ${context.req.path}`, error)
    return context.json({ message: '服务器开小差了，请稍后再试' }, 500)
  })
  return platform
}

/** The connection breaks before the first word, but not before it stands. */
const brokenAnswer = () => {
  const start = (stream: ReadableStreamDefaultController) =>
    void setTimeout(() => stream.error(new Error('answer lost')), 20)
  return new Response(new ReadableStream({ start }))
}
