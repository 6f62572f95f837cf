import { answerFile, KEPT } from '../files'
import { choiceOf } from '../lines'
import { area, type Call } from '../platform'
import { sentFile } from '../sentFile'
import { OUTSIDE, refuse } from '../table'
import { keepUpload, readUpload } from '../tables/uploads'

/** In MB. */
const LARGEST = 8
const LARGEST_FILM = 64

/** What may be uploaded. Nothing among it can run in a browser. */
const endings: Record<string, string> = {
  'image/png': 'png',
  'image/jpeg': 'jpg',
  'image/gif': 'gif',
  'image/webp': 'webp',
  'video/mp4': 'mp4',
  'video/quicktime': 'mov',
  'video/webm': 'webm',
  'application/pdf': 'pdf',
}

/** Documents go by their names, since browsers tell their types apart in many ways; nobody's browser runs them. */
const documents = /\.(docx?|xlsx?|pptx?|zip|jar)$/i

/** The demo's videos, as data addresses. */
const videos = import.meta.glob<string>('../pictures/*.mp4', {
  query: '?inline',
  import: 'default',
})

export default area(({ post, platform }) => {
  post('/api/upload', async (call: Call) => {
    // A body that cannot be read ends in the same refusal as a missing file.
    const sent = await sentFile(call.request).catch(() => undefined)
    const file = sent ?? refuse('请选择要上传的文件')
    // The name goes before the type: "Plan.DOCX" gives docx and is stored as
    // application/octet-stream, whatever type the browser sent. Other files need a type from the
    // list.
    const document = documents.exec(file.name)?.[1]?.toLowerCase()
    const ending = document ?? choiceOf(endings, file.type) ?? refuse('仅支持上传图片、视频和文档')
    const largest = file.type.startsWith('video/') ? LARGEST_FILM : LARGEST
    const type = document ? 'application/octet-stream' : file.type
    const id = await keepUpload(platform, type, file.content, largest)
    return { src: `${OUTSIDE}/static/upload/${id}.${ending}` }
  })

  platform.app.get('/static/upload/:name', async (context) => {
    const [id] = context.req.param('name').split('.')
    const file = await readUpload(platform, id)
    if (!file) return context.notFound()
    return answerFile(file.size, file.type, context.req.header('range'), file.read)
  })

  platform.app.get('/static/video/:name', async (context) => {
    // Each video is loaded when first asked for. A name that the glob did not find has no loader,
    // and the answer is 404.
    const video = await videos[`../pictures/${context.req.param('name')}`]?.()
    if (!video) return context.notFound()
    // The content of a data address begins after its first comma.
    const content = Buffer.from(video.slice(video.indexOf(',') + 1), 'base64')
    return part(content, 'video/mp4', context.req.header('range'))
  })

  /** A sound by its name and its length: "lesson_60.wav" is heard for a minute. */
  platform.app.get('/static/sound/:name', async ({ req }) => {
    const { tune } = await import('../pictures/sound')
    // The underscore is optional: "bell12.wav" is "bell" for 12 seconds. "bell.wav" gets 5
    // seconds, and 900 is cut to 600.
    const [, name = '', seconds] = /^(.*?)_?(\d+)?\.wav$/.exec(req.param('name')) ?? []
    const sound = tune(name, Math.min(Number(seconds) || 5, 600))
    return part(Buffer.from(sound), 'audio/wav', req.header('range'))
  })

  platform.app.get('/static/*', async (context) => {
    const { picture } = await import('../pictures')
    // Takes off the prefix and the ending: /static/goods/tea.png asks for "goods/tea". The answer
    // is SVG whatever the ending says.
    const name = decodeURIComponent(context.req.path).replace(/^\/static\/|\.\w+$/g, '')
    return new Response(picture(name), { headers: { 'content-type': 'image/svg+xml', ...KEPT } })
  })
})

/**
 * The last byte of a range is included while subarray stops before its end, hence the added 1: 0
 * to 99 gives 100 bytes.
 */
const part = (file: Buffer, type: string, range?: string) =>
  answerFile(
    file.length,
    type,
    range,
    (first, last) => new Uint8Array(file.subarray(first, last + 1)),
  )
