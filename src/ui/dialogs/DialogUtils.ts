import { page } from '../../core/navigator/page'
import type { DocumentDownload } from './download/DownloadLogic'

const fanKuiDialog = page('/FanKuiDialog', async () => (await import('./FanKuiDialog')).FanKuiDialog, {
  kind: 'dialog',
})

/** Dialogs that many screens may open and few people ever see: their code comes when they do. */
export const DialogUtils = {
  async showFanKuiDialog(): Promise<void> {
    await fanKuiDialog.open()
  },

  async showDownLoadDialog(download: DocumentDownload): Promise<void> {
    const { openDownloadDialog } = await import('./download/openDownloadDialog')
    openDownloadDialog(download)
  },
}
