import { Global } from '../core/environment/Global'
import { object, parseJson, text } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { fileName, localFiles } from '../platform/files/localFiles'
import { mimeType } from '../platform/files/mimeType'
import { uploadTimeout } from '../platform/files/uploadFile'
import { compressPhoto } from '../platform/media/compressPhoto'

/** The address at which everybody finds the photo, a local path, from now on; undefined when it could not be sent. */
export async function uploadAvatar(path: string): Promise<string | undefined> {
  const name = fileName(path)
  try {
    const photo = await compressPhoto(await localFiles.file(path))
    if (!photo) throw new Error('Unable to compress image')
    const body = new FormData()
    body.append('file', new File([photo], name, { type: mimeType(name) ?? 'image/jpeg' }))
    const { access_token: token = '' } = locator.find(StorageService).getLoginData()
    const reply = await fetch(`${Global.globalBaseUrl}/api/auth/update_user_avatar`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}` },
      body,
      signal: AbortSignal.timeout(uploadTimeout(photo)),
    })
    const answer = object.read(parseJson(await reply.text()))
    return reply.status === 200 && answer?.success === true ? text.read(answer.avatar_url) : undefined
  } catch (error) {
    console.debug('The picture could not be sent:', error)
    return undefined
  }
}
