import type { Download } from './download/DownloadLogic'

/** Dialogs that many screens may open and few people ever see: their code comes when they do. */
export const DialogUtils = {
  async showFanKuiDialog(): Promise<void> {
    const { openFanKuiDialog } = await import('./answerFeedback/openFanKuiDialog')
    openFanKuiDialog()
  },

  async showDownLoadDialog(download: Download): Promise<void> {
    const { openDownloadDialog } = await import('./download/openDownloadDialog')
    openDownloadDialog(download)
  },
}
