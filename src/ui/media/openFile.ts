import { loadingIndicator } from '../../core/feedback/loadingIndicator'
import { showFailToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import { fileCache } from '../../platform/files/FileCache'
import { localFiles } from '../../platform/files/localFiles'
import { mimeType } from '../../platform/files/mimeType'
import { saveToDownloads } from '../../platform/files/saveToDownloads'
import { pdfPreviewPage } from '../pages'
import { openExternalUrl } from './web/openExternalUrl'

/** Shows a file that somebody has sent, as far as the app can; any other goes to the phone's downloads. */
export async function openFile(url: string, name: string): Promise<void> {
  let isCancelled = false
  loadingIndicator.show(S.current.downloading, () => {
    isCancelled = true
  })
  try {
    const file = await fileCache.file(url)
    // The excuse of some network on the way.
    if (file.type.startsWith('text/html') && mimeType(name) !== 'text/html') throw new Error('A web page')
    // It is kept all the same, for the next time.
    if (isCancelled) return
    if (/\.pdf$/i.test(name)) {
      const { isVisible } = loadingIndicator
      loadingIndicator.dismiss()
      // Whoever has turned to something else is left there.
      if (isVisible) void pdfPreviewPage.open({ path: localFiles.add(file, name) })
    } else {
      saveToDownloads(file, name.replace(/[<>:"/\\|?*]/g, '_'))
      loadingIndicator.showSuccess(S.current.saved)
    }
  } catch {
    if (isCancelled) return
    loadingIndicator.dismiss()
    // Its host may let only the browser itself have it.
    const isForeign = /^https?:/i.test(url) && new URL(url).origin !== location.origin
    if (isForeign && navigator.onLine) openExternalUrl(url)
    else showFailToast(S.current.networkConnectionFailedPleaseTryAgain)
  }
}
