import { S } from '../../l10n/S'
import { isHeif } from '../../platform/media/heif'

/**
 * Why a file gave no photo. One that lies in the cloud can't be read without a network, and what reads HEIC photos comes
 * with the first one: both may work the next time. One that has gone from the phone seems empty.
 */
export async function photoErrorMessage(file: File): Promise<string> {
  const isUnknown = await isHeif(file).then(
    (isHeif) => !isHeif && file.size > 0,
    () => false,
  )
  return isUnknown ? S.current.unsupportedFileType : S.current.contentFailedToLoad
}
