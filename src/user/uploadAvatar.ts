/*
 * Compresses a local photo, posts it as a form with the stored access token, and takes the new URL
 * from the JSON reply. Errors while compressing or sending, including the timeout, are logged and
 * become undefined, and so does a reply that doesn't report success.
 */
import { Global } from '../core/environment/Global'
import { object, parseJson, text } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { fileName, localFiles } from '../platform/files/localFiles'
import { mimeType } from '../platform/files/mimeType'
import { uploadTimeout } from '../platform/files/putFile'
import { compressAvatar } from '../platform/media/compressAvatar'

/** Uploads a photo, given by its local file id, and returns its public URL. Undefined if that fails. */
export async function uploadAvatar(path: string): Promise<string | undefined> {
  const name = fileName(path)
  try {
    const photo = await compressAvatar(await localFiles.file(path))
    if (!photo) throw new Error('Unable to compress image')
    const body = new FormData()
    body.append('file', new File([photo], name, { type: mimeType(name) ?? 'image/jpeg' }))
    const { access_token: token = '' } = locator.find(StorageService).getLoginData()
    // No Content-Type is set, because fetch must add it itself with the boundary of the form data.
    // The timeout is computed from the compressed photo, not the original.
    const response = await fetch(`${Global.globalBaseUrl}/api/auth/update_user_avatar`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}` },
      body,
      signal: AbortSignal.timeout(uploadTimeout(photo)),
    })
    const result = object.read(parseJson(await response.text()))
    // Both checks are needed, since a reply with status 200 may still say that it failed.
    return response.status === 200 && result?.success === true ? text.read(result.avatar_url) : undefined
  } catch (error) {
    console.debug('Uploading the avatar failed:', error)
    return undefined
  }
}
