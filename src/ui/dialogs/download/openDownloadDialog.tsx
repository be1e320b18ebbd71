/*
 * Runs a download behind a progress dialog, and hands over the file's path once the dialog has
 * closed with one.
 */
import { navigator } from '../../../core/navigator/Navigator'
import { DownloadDialog } from './DownloadDialog'
import { type Download, DownloadLogic } from './DownloadLogic'

export function openDownloadDialog(download: Download): void {
  const logic = new DownloadLogic(download)
  const closed = navigator.push<string>({
    name: '/DownloadDialog',
    kind: 'dialog',
    render: () => <DownloadDialog logic={logic} title={download.title} />,
  })
  // Kept so that the end of the download removes this very dialog, even if another route lies on
  // top by then.
  const dialog = navigator.top!
  void logic.run().then((path) => path && navigator.remove(dialog, path))
  void closed.then((path) => {
    logic.close()
    if (path) download.onDownloaded(path)
  })
}
