import { S } from '../../l10n/S'
import { isHeif } from '../../platform/media/heif'

/**
 * The error message for a file that couldn't be read as a photo. Calls it unsupported only if a retry can't help: photos
 * in the cloud need a network, HEIC photos a decoder that is downloaded on demand, and deleted files look empty.
 */
export async function photoErrorMessage(file: File): Promise<string> {
  const isUnsupported = await isHeif(file).then(
    (isHeifPhoto) => !isHeifPhoto && file.size > 0,
    () => false,
  )
  return isUnsupported ? S.current.unsupportedFileType : S.current.contentFailedToLoad
}
