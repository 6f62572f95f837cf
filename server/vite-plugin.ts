import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { join, resolve } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { getRequestListener } from '@hono/node-server'
import { createServer, normalizePath, type Plugin, type ViteDevServer } from 'vite'
import { filesInFolder } from './files.ts'
import type * as Server from './index'
import type { Platform, SavedPlatform } from './platform'

const FOLDER = process.env.PLATFORM_DATA ?? '.data'
const SAVED = join(FOLDER, 'platform.json')
/** Everything in it; signs that mean something in a pattern stand for any one. */
const KEPT = `${normalizePath(resolve(FOLDER)).replace(/[^\w/.-]/g, '?')}/**`
/** Vite's own list, which ours replaces. */
const NOT_SERVED = ['.env', '.env.*', '*.{crt,pem}', '**/.git/**']
const SERVED = /^\/(api|manage|area|baiduAI|static|outside|backstage)(\/|\?|$)/

/** Serves the stand-in platform inside Vite's own server: one process, one address. */
export function platformServer(): Plugin {
  let platform: Platform | undefined
  let source: unknown
  let writing: NodeJS.Timeout | undefined
  let saved: Promise<void> | undefined
  let lasted = 0

  function save() {
    clearTimeout(writing)
    writing = saved = undefined
    const began = performance.now()
    writeSaved(platform!.state())
    lasted = performance.now() - began
  }

  /** Outside of any call, whatever went wrong would end the server for all. */
  function saveByItself() {
    try {
      save()
    } catch (error) {
      console.error('stand-in server: its records could not be saved', error)
    }
  }

  /** The platform of the current code; its records live on when the code changes. */
  async function awake(vite: ViteDevServer): Promise<Platform> {
    const code = (await vite.ssrLoadModule('/server/index.ts')) as typeof Server
    if (platform && source === code.createPlatform) return platform
    source = code.createPlatform
    platform = code.createPlatform({
      saved: platform?.state() ?? readSaved(),
      files: filesInFolder(join(FOLDER, 'films')),
      notesCalls: false,
      changed: (isAwaited) => {
        writing ??= setTimeout(saveByItself, 300)
        // Those that come meanwhile are saved together, so that half of the time is left for calls.
        if (isAwaited) return (saved ??= wait(lasted).then(save))
      },
    })
    return platform
  }

  const answer = (vite: () => Promise<ViteDevServer>) => {
    const listen = getRequestListener(async (request) => (await awake(await vite())).fetch(request))
    return (request: IncomingMessage, response: ServerResponse, next: () => void) => {
      if (!SERVED.test(request.url ?? '')) return next()
      void listen(request, response)
    }
  }

  return {
    name: 'platform-server',
    // Vite hands out any file of the folder, and runs those that look like a script to it. What the
    // platform has saved is nobody's to read, and what people upload is no part of the app.
    config: () => ({
      server: { fs: { deny: [...NOT_SERVED, KEPT] }, watch: { ignored: [KEPT] } },
    }),
    configureServer(vite) {
      if (process.env.VITEST) return
      // It opens files in an editor on this machine, whoever in the network asks for it.
      vite.middlewares.use('/__open-in-editor', (_, response) => response.writeHead(404).end())
      vite.middlewares.use(answer(async () => vite))
      process.once('exit', () => writing && saveByItself())
    },
    configurePreviewServer(preview) {
      let loader: Promise<ViteDevServer> | undefined
      const load = () =>
        (loader ??= createServer({
          server: { middlewareMode: true, hmr: false, ws: false },
          appType: 'custom',
          optimizeDeps: { noDiscovery: true },
        }))
      preview.middlewares.use(answer(load))
      preview.httpServer.on('close', () => void loader?.then((vite) => vite.close()))
    },
  }
}

/** Nothing where nothing was saved yet. What can't be read is put aside: the demo would be written over it. */
function readSaved(): SavedPlatform | undefined {
  if (!existsSync(SAVED)) return undefined
  try {
    const saved = JSON.parse(readFileSync(SAVED, 'utf8')) as SavedPlatform
    if (saved.rows) return saved
  } catch (error) {
    console.error(`stand-in server: ${SAVED} can't be read`, error)
  }
  const aside = join(FOLDER, `platform.damaged-${Date.now()}.json`)
  renameSync(SAVED, aside)
  console.error(`stand-in server: the demo begins anew; the damaged records are kept as ${aside}`)
  return undefined
}

function writeSaved(state: SavedPlatform): void {
  mkdirSync(FOLDER, { recursive: true })
  // In one step, so that a server that is ended meanwhile leaves the former records whole.
  writeFileSync(`${SAVED}.new`, JSON.stringify(state))
  renameSync(`${SAVED}.new`, SAVED)
}
