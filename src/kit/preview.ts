import { showImagePreview } from 'vant'
import { frame } from './system'

/** Loaded when the first picture is looked at. */
export const openPreview = (images: string[], startPosition: number, onClose: () => void) =>
  showImagePreview({
    images,
    startPosition,
    onClose,
    closeable: true,
    closeOnPopstate: false,
    teleport: frame(),
  })!
