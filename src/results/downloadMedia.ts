import { loadingIndicator } from '../core/feedback/loadingIndicator'
import { showFailToast } from '../core/feedback/toastUtil'
import { S } from '../l10n/S'
import { FileUtils } from '../ui/media/download/FileUtils'

/** Saves a picture or film of a conversation among the phone's downloads, named after this moment. */
export async function downloadMedia(url: string): Promise<void> {
  const ending = /\.\w{2,4}$/.exec(url.split(/[?#]/)[0]!)?.[0] ?? ''
  const fileName = `zorvi_${Date.now()}${ending}`
  loadingIndicator.show(S.current.saving)
  const path = url && (await new FileUtils().downloadFile({ fileName, url }))
  if (path) return loadingIndicator.showSuccess(S.current.saved)
  loadingIndicator.dismiss()
  showFailToast(S.current.networkConnectionFailedPleaseTryAgain)
}
