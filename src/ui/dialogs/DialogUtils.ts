import { page } from '../../core/navigator/page'
import type { DocumentDownload } from './download/DownloadLogic'

const fanKuiDialog = page('/FanKuiDialog', async () => (await import('./FanKuiDialog')).FanKuiDialog, {
  kind: 'dialog',
})

/** Lazy-loads dialogs that many screens can open, but few users ever see. */
export const DialogUtils = {
  /** Asks for feedback on an answer. */
  async showFanKuiDialog(): Promise<void> {
    await fanKuiDialog.open()
  },

  /** Has the back end create a document, and shows the progress until it's downloaded. */
  async showDownLoadDialog(download: DocumentDownload): Promise<void> {
    const { downloadWithProgressDialog } = await import('./download/downloadWithProgressDialog')
    downloadWithProgressDialog(download)
  },
}
