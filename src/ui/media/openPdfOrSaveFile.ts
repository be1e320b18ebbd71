import { progressPopup } from '../../core/feedback/progressPopup'
import { showFailToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import { fileCache } from '../../platform/files/FileCache'
import { localFiles } from '../../platform/files/localFiles'
import { mimeType } from '../../platform/files/mimeType'
import { saveToDownloads } from '../../platform/files/saveToDownloads'
import { pdfPreviewPage } from '../pages'
import { openAppLinkOrExternalUrl } from './web/openAppLinkOrExternalUrl'

/** Opens a PDF in the app. Saves other files to the phone's downloads. */
export async function openPdfOrSaveFile(url: string, name: string): Promise<void> {
  let isCancelled = false
  progressPopup.show(S.current.downloading, () => {
    isCancelled = true
  })
  try {
    const file = await fileCache.file(url)
    const isCaptivePortalPage = file.type.startsWith('text/html') && mimeType(name) !== 'text/html'
    if (isCaptivePortalPage) throw new Error('Got a web page instead of the file')
    // The file stays in the cache for the next time.
    if (isCancelled) return
    if (/\.pdf$/i.test(name)) {
      const { isVisible } = progressPopup
      progressPopup.dismiss()
      // Don't interrupt a user who has moved on to another page or a call.
      if (isVisible) void pdfPreviewPage.open({ path: localFiles.add(file, name) })
    } else {
      saveToDownloads(file, name.replace(/[<>:"/\\|?*]/g, '_'))
      progressPopup.showSuccess(S.current.saved)
    }
  } catch {
    if (isCancelled) return
    progressPopup.dismiss()
    // The host may not allow cross-origin requests (CORS), but the browser can still open the file.
    const isCrossOrigin = /^https?:/i.test(url) && new URL(url).origin !== location.origin
    if (isCrossOrigin && navigator.onLine) openAppLinkOrExternalUrl(url)
    else showFailToast(S.current.networkConnectionFailedPleaseTryAgain)
  }
}
