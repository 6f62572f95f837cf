import { download } from './device'
import { showToast } from './dialogs'
import { whileChoosing } from './foreground'
import { lateForTap } from './late'
import { closeOnBack } from './leaving'
import { pause } from './pause'
import { systemInfo } from './system'

/** A file of the user's: pictures, canvas, upload and preview take its path. */
export interface ChosenFile {
  path: string
  name: string
  /** In bytes. */
  size: number
}

// Choosing

interface Choice {
  accept: string
  multiple?: boolean
  /** Opens the camera instead of the album. */
  camera?: boolean
}

const choose = (choice: Choice) => whileChoosing(() => askForFiles(choice))

/** The chosen files, none when the user turned back. Must be called while a tap is handled. */
function askForFiles({ accept, multiple = false, camera }: Choice): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple })
  if (camera) input.capture = 'environment'
  return new Promise((resolve) => {
    const ending = new AbortController()
    const { signal } = ending
    const end = () => {
      ending.abort()
      resolve([...(input.files ?? [])])
    }
    input.addEventListener('change', end, { signal })
    input.addEventListener('cancel', end, { signal })
    // Browsers of early 2023 do not tell of a cancelled choice; the next tap in the app does.
    const back = () => addEventListener('pointerdown', end, { signal })
    addEventListener('focus', back, { signal })
    input.click()
  })
}

const chosen = (file: Blob, name: string): ChosenFile => ({
  path: URL.createObjectURL(file),
  name,
  size: file.size,
})

export interface ImageChoice {
  /** The most pictures that are taken, 1 to 9. */
  count?: number
  /** "small" ones do for a look on a phone; without it or "compressed" the pictures stay as they are. */
  sizeType?: ('original' | 'compressed' | 'small')[]
  sourceType?: ('album' | 'camera')[]
}

/** Pictures from the album or the camera; none when the user turned back. */
export async function chooseImage(choice: ImageChoice = {}): Promise<ChosenFile[]> {
  const { count = 9, sizeType = ['compressed'], sourceType = ['album', 'camera'] } = choice
  const files = await choose({
    accept: 'image/*',
    multiple: count > 1,
    camera: !sourceType.includes('album'),
  })
  if (files.length > count) showToast(`最多选择${count}张图片`)
  const size = (['small', 'compressed'] as const).find((one) => sizeType.includes(one))
  return Promise.all(
    files
      .slice(0, count)
      .map(async (file) => chosen(size ? await compressed(file, size) : file, file.name)),
  )
}

const HEAVY = 1_500_000
const LONGEST_SIDE = 2560

const SMALL = 50_000
const SMALL_SIDE = 600

/** The longer side of a small picture: a whole fraction of what it was, at most 600. */
export function smallSide(side: number): number {
  return side <= SMALL_SIDE ? side : Math.floor(side / Math.ceil(side / SMALL_SIDE))
}

/** A photo as small as a phone's own chooser would hand it over, or smaller. */
async function compressed(file: File, size: 'compressed' | 'small'): Promise<Blob> {
  const isHeavy = size === 'small' ? file.size > SMALL : file.size >= HEAVY
  if (!isHeavy || (size === 'compressed' && file.type !== 'image/jpeg')) return file
  const path = URL.createObjectURL(file)
  try {
    const photo = Object.assign(new Image(), { src: path })
    await photo.decode()
    const { naturalWidth: width, naturalHeight: height } = photo
    const longestSide = size === 'small' ? smallSide(Math.max(width, height)) : LONGEST_SIDE
    const made = await draw(photo, width, height, longestSide)
    return made && made.size < file.size ? made : file
  } catch {
    return file
  } finally {
    URL.revokeObjectURL(path)
  }
}

/** A picture or a film's current frame as a JPEG whose longer side fits. */
function draw(source: CanvasImageSource, width: number, height: number, longestSide: number) {
  const scale = Math.min(1, longestSide / Math.max(width, height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width * scale)
  canvas.height = Math.round(height * scale)
  canvas.getContext('2d')!.drawImage(source, 0, 0, canvas.width, canvas.height)
  return new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.85))
}

export interface ChosenVideo extends ChosenFile {
  /** Path of a picture from its beginning; empty when the browser cannot read the film. */
  thumbnail: string
  /** In seconds. */
  duration: number
}

/** One film from the album or the camera; nothing when the user turned back. */
export async function chooseVideo(): Promise<ChosenVideo | undefined> {
  const [file] = await choose({ accept: 'video/*' })
  if (!file) return undefined
  const video = chosen(file, file.name)
  return { ...video, ...(await beginningOf(video.path)) }
}

async function beginningOf(path: string): Promise<{ thumbnail: string; duration: number }> {
  const film = Object.assign(document.createElement('video'), {
    muted: true,
    playsInline: true,
    preload: 'auto',
  })
  const next = (event: string) =>
    new Promise<void>((resolve, reject) => {
      film.addEventListener(event, () => resolve(), { once: true })
      film.addEventListener('error', reject, { once: true })
      setTimeout(reject, 5000)
    })
  try {
    film.src = path
    await next('loadeddata')
    const duration = film.duration
    film.currentTime = Math.min(0.1, duration / 2)
    await next('seeked')
    const picture = await draw(film, film.videoWidth, film.videoHeight, 1280)
    return { thumbnail: picture ? URL.createObjectURL(picture) : '', duration }
  } catch {
    return { thumbnail: '', duration: film.duration || 0 }
  }
}

/** One file with one of these extensions ("pdf", "docx"); nothing when the user turned back. */
export async function chooseFile(extensions: string[]): Promise<ChosenFile | undefined> {
  const endings = extensions.map((extension) => `.${extension.toLowerCase()}`)
  const [file] = await choose({ accept: endings.join(',') })
  if (!file) return undefined
  // Not every phone's chooser keeps to what it is asked for.
  if (endings.some((ending) => file.name.toLowerCase().endsWith(ending)))
    return chosen(file, file.name)
  showToast(`请选择${extensions.join('、')}格式的文件`)
  return undefined
}

// Looking and keeping

/** Shows pictures over the whole app, one at a time, from the given one on. */
export async function previewImage(pictures: string[], current: number | string = 0) {
  const file = await lateForTap(() => import('./preview'))
  if (!file) return
  const start = typeof current === 'string' ? pictures.indexOf(current) : current
  const preview = file.openPreview(pictures, Math.max(0, start), () => stayOnBack())
  const stayOnBack = closeOnBack(() => preview.close())
}

/** Puts pictures into the phone's album, all or none; in other browsers among the downloads. */
export async function saveImageToAlbum(
  paths: string | string[],
): Promise<'saved' | 'refused' | 'failed'> {
  const fetched = await Promise.all([paths].flat().map(pictureFile))
  const files = fetched.filter((file) => !!file)
  if (!files.length || files.length < fetched.length) return 'failed'
  // There only the share sheet leads into the album.
  if (systemInfo().platform === 'ios' && navigator.canShare?.({ files })) {
    return navigator.share({ files }).then(
      () => 'saved',
      (error: Error) => (error.name === 'AbortError' ? 'refused' : 'failed'),
    )
  }
  for (const [index, file] of files.entries()) {
    // Browsers drop downloads that begin in one moment.
    if (index) await pause(300)
    const address = URL.createObjectURL(file)
    download(address, file.name)
    setTimeout(() => URL.revokeObjectURL(address), 60_000)
  }
  return 'saved'
}

/** The same, and says how it went; answers whether they are there. What could not be drawn has no path. */
export async function keepInAlbum(path?: string, notice = '图片保存成功'): Promise<boolean> {
  const outcome = path ? await saveImageToAlbum(path) : 'failed'
  if (outcome !== 'refused') showToast(outcome === 'saved' ? notice : '图片保存失败')
  return outcome === 'saved'
}

/** What the browser has kept of a picture on a page may lack the permission to read it. */
export const fetchPicture = (address: string): Promise<Response> =>
  fetch(address).catch(() => fetch(address, { cache: 'reload' }))

async function pictureFile(path: string, index: number): Promise<File | undefined> {
  const picture = await fetchPicture(path).then(
    (answer) => (answer.ok ? answer.blob() : undefined),
    () => undefined,
  )
  if (!picture) return undefined
  const name = `${Date.now() + index}.${picture.type.split('/')[1]?.replace(/\W.*/, '') || 'jpg'}`
  return new File([picture], name, { type: picture.type })
}
