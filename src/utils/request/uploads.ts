/*
 * Sends a local file to the server under the path's token and turns the answer into a reply.
 * Failures are told to the user here, so callers need only look at the reply. A token that has
 * ended is dropped and the upload runs once more.
 */
import { showToast } from '@/kit/dialogs'
import { sendFile } from '@/kit/network'
import { environment } from './environment'
import { sayWhy } from './exchange'
import { failure, open, type Reply } from './reply'
import { tokenOf } from './road'
import { currentUser } from './session'
import { dropToken, meaningOf, dropSignIn, tokenKey, type Sender } from './tokens'
import { tenant } from './wire'

export interface UploadOptions {
  fileName?: string
  onProgress?: (share: number) => void
}

/** Uploads one chosen, drawn or downloaded file by its local address. */
export async function uploadFile<T = { src: string }>(
  path: string,
  filePath: string,
  options: UploadOptions = {},
  isSecondTry = false,
): Promise<Reply<T>> {
  // Read before the first wait, so that meaningOf can tell whether somebody else has signed in
  // meanwhile.
  const person = currentUser()?.id
  const token = await tokenOf(path)
  if (!token.ok) {
    sayWhy(token)
    return token
  }
  // An unreadable file becomes undefined and ends as "lost", like a missing answer.
  const file = await fetch(filePath).then(
    (answer) => answer.blob(),
    () => undefined,
  )
  const answer =
    file &&
    (await sendFile({
      address: environment().apiUrl + path,
      headers: { appId: tenant(), authorityToken: token.data },
      file,
      fileName: options.fileName ?? nameOf(filePath, file.type),
      onProgress: options.onProgress,
    }))
  if (!answer) {
    const lost = failure('lost')
    sayWhy(lost)
    return lost
  }
  const reply = open<T>(answer)
  if (reply.ok) return reply
  if (answer.status !== 200) {
    showToast('文件上传失败')
    return reply
  }
  const sender: Sender = { key: tokenKey(path, false), token: token.data, person }
  const why = meaningOf(reply, sender, isSecondTry)
  if (why === 'tokenEnded') {
    dropToken(sender)
    // With true, meaningOf can't give "tokenEnded" again, which bounds the recursion.
    return uploadFile(path, filePath, options, true)
  }
  if (why === 'signedOut') dropSignIn(sender)
  else showToast(reply.message)
  return { ...reply, why }
}

function nameOf(filePath: string, type: string): string {
  const name = filePath.split('/').at(-1) ?? 'file'
  // "photo" of type "image/png" becomes "photo.png"; with an empty type, "photo.bin".
  return name.includes('.') ? name : `${name}.${type.split('/').at(-1) || 'bin'}`
}
