import { showImagePreview } from 'vant'
import { frame } from './system'

/** Vant shows pictures and signs without words. */
const WORDS = {
  '.van-image-preview__overlay, .van-image-preview__close-icon': '关闭',
  '.van-image-preview img': '图片',
}
/** Once they are drawn. */
const nameParts = () =>
  setTimeout(() => {
    for (const [parts, words] of Object.entries(WORDS))
      for (const part of document.querySelectorAll(parts)) part.setAttribute('aria-label', words)
  }, 100)

/** Loaded when the first picture is looked at. */
export function openPreview(images: string[], startPosition: number, onClose: () => void) {
  const preview = showImagePreview({
    images,
    startPosition,
    onClose,
    onChange: nameParts,
    closeable: true,
    closeOnPopstate: false,
    teleport: frame(),
  })!
  nameParts()
  return preview
}
