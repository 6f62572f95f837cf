/*
 * Builds one platform: a Hono app behind CORS, a limit on body size and the middleware from
 * `failing`, then the routes that the modules under `areas/` register. Hono runs middleware in the
 * order it was added, so these stand before the routes. What no route answers becomes a 404, and
 * an error that reaches the app's handler a 400 or 500, each as JSON with a message.
 */
import { bodyLimit } from 'hono/body-limit'
import { cors } from 'hono/cors'
import { failing } from './faults'
import { pathsOf, type Area } from './paths'
import { Platform, type PlatformOptions } from './platform'

/** In bytes: a megabyte of a film, with its form around it. */
const LARGEST = 1_048_576 + 1024

/**
 * Vite resolves this pattern at build time, so a new file under `areas/` is served without being
 * listed; its default export must be an `Area`.
 */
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
  platform.app.use('*', failing(platform))
  // All areas share this object, and with it the one map of calls at work in `answersOnce`.
  const paths = pathsOf(platform)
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
