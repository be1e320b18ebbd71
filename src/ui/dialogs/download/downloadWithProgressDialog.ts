/*
 * Ties a `DownloadLogic` to its progress dialog: a finished file closes the dialog with its path,
 * and closing the dialog by any means closes the logic.
 */
import { page } from '../../../core/navigator/page'
import { DownloadDialog } from './DownloadDialog'
import { type DocumentDownload, DownloadLogic } from './DownloadLogic'

const downloadDialog = page<{ logic: DownloadLogic; title: string }, string>(
  '/DownloadDialog',
  () => DownloadDialog,
  { kind: 'dialog' },
)

export function downloadWithProgressDialog(download: DocumentDownload): void {
  // Closes the dialog first, so that the caller's error message doesn't appear beneath it.
  const onFailed = () => {
    downloadDialog.close()
    download.onFailed()
  }
  const logic = new DownloadLogic({ ...download, onFailed })
  const closed = downloadDialog.open({ logic, title: download.title })
  void logic.run().then((path) => path && downloadDialog.close(path))
  void closed.then((path) => {
    logic.close()
    // There is no path after a failure or a cancellation.
    if (path) download.onDownloaded(path)
  })
}
