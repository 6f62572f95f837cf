import type { MiddlewareHandler } from 'hono'
import type { Platform } from './platform'

/**
 * What a person or a test does to a path: answer late or otherwise, fail, refuse the token, never answer
 * and do nothing, or do the work and lose the answer, which a gateway
 * may say in a `message`.
 */
export interface Fault {
  path: string
  kind: 'slow' | 'fail' | 'refuse' | 'rejected' | 'silent' | 'lost' | 'answer'
  ms?: number
  message?: string
  /** That of a path that fails, 500 unless told otherwise. */
  status?: 403
  /** What is answered in place of the records. */
  data?: unknown
  /** How many calls it hits; all of them when missing. */
  times?: number
}

/** Lets the paths fail that have a fault. */
export const failing =
  ({ faults }: Platform): MiddlewareHandler =>
  async (context, next) => {
    const fault = faults.find(({ path }) => context.req.path === path)
    if (!fault || context.req.method === 'OPTIONS') return next()
    if (fault.times !== undefined && --fault.times <= 0) faults.splice(faults.indexOf(fault), 1)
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
        context.res = fault.message
          ? Response.json({ message: fault.message }, { status: 504 })
          : brokenAnswer()
        return
      case 'fail':
        return context.json(
          { message: fault.message ?? '服务器开小差了，请稍后再试' },
          fault.status ?? 500,
        )
      case 'refuse':
        return context.json({ code: 500, msg: fault.message ?? '操作失败，请稍后再试', data: null })
      case 'rejected':
        return context.json({ code: 10021, msg: '登录已失效，请重新登录', data: null })
    }
  }

/** The connection breaks before the first word, but not before it stands. */
const brokenAnswer = () => {
  const start = (stream: ReadableStreamDefaultController) =>
    void setTimeout(() => stream.error(new Error('answer lost')), 20)
  return new Response(new ReadableStream({ start }))
}
