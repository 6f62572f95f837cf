import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { Plugin } from 'vite'

const controls = resolve('node_modules/vant/es')

/**
 * Every control of Vant that a file names brings its own styles along, in the layer that ours
 * override; its icons become a file that nothing waits for. In a build each comes from a file of its
 * own, so that it is known who needs which.
 */
export function vantStyles(): Plugin {
  let fonts = ''
  let isBuild = false
  return {
    name: 'vant-styles',
    enforce: 'pre',
    apply: () => !process.env.VITEST,
    configResolved({ cacheDir, command }) {
      fonts = join(cacheDir, 'fonts')
      isBuild = command === 'build'
    },
    transform(code, id) {
      if (id.startsWith(controls) && id.endsWith('.css'))
        return { code: `@layer vant{${withFontFile(code, fonts)}}`, map: null }
      if (!code.includes("from 'vant'")) return
      return {
        code: code.replace(/^import \{([^}]*)\} from 'vant'/gm, (line, names: string) =>
          [...(isBuild ? controlsOf(names) : [line]), ...stylesOf(names)].join('; '),
        ),
        map: null,
      }
    },
  }
}

/** The names that stand for code in `Swipe, showImagePreview, type SwipeInstance`. */
const named = (names: string): string[] =>
  names
    .split(',')
    .map((name) => name.trim())
    .filter((name) => name && !name.startsWith('type '))

/** `showImagePreview` is in the folder image-preview. */
const folderOf = (name: string): string =>
  name
    .replace(/^(show|close)(?=[A-Z])/, '')
    .replace(/(?<!^)(?=[A-Z])/g, '-')
    .toLowerCase()

const controlsOf = (names: string): string[] =>
  named(names).map((name) => `import { ${name} } from '${controls}/${folderOf(name)}/index.mjs'`)

function stylesOf(names: string): string[] {
  const files = named(names).flatMap((name) => {
    const folder = folderOf(name)
    const list = `${controls}/${folder}/style/index.mjs`
    if (!existsSync(list)) throw new Error(`Vant has no styles for ${folder}`)
    const found = readFileSync(list, 'utf8').matchAll(/"(.+\.css)"/g)
    return [...found].map(([, file]) => resolve(controls, folder, 'style', file!))
  })
  // What all of them stand on is loaded with the app's own styles.
  const own = files.filter((file) => !file.endsWith('/style/base.css'))
  return [...new Set(own)].map((file) => `import '${file}'`)
}

/** Takes the font out of the style sheet, and with it the address of a server that would serve it too. */
function withFontFile(code: string, folder: string): string {
  return code.replace(/src:url\(data:font\/woff2[^,]*,([^)]+)\)[^;}]*/, (_, font: string) => {
    mkdirSync(folder, { recursive: true })
    const file = join(folder, 'vant-icon.woff2')
    writeFileSync(file, Buffer.from(font, 'base64'))
    return `src:url(${file}) format("woff2")`
  })
}
