import { showToast } from '@/kit/dialogs'
import { lateForTap } from '@/kit/late'

/** Saves a picture to the phone's album. A failure says nothing: the caller goes on without it. */
export async function saveImage(path: string): Promise<boolean> {
  const media = await lateForTap(() => import('@/kit/media'))
  if (!media) return false
  const isSaved = (await media.saveImageToAlbum(path)) === 'saved'
  if (isSaved) showToast('图片保存成功')
  return isSaved
}

/** Saves a code's picture from its address. */
export const saveImageToPhotosAlbum = async (address?: string): Promise<boolean> =>
  address ? saveImage(address) : showToast('小程序码不存在')
