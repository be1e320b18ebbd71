/*
 * Shows a local PDF on a page with a share button. Both work from the same path, but separately:
 * `PdfView` opens the file for display, while a tap on the button fetches it again and shares it
 * under its own name, with saving to the downloads as the fallback.
 */
import { S } from '../../../l10n/S'
import { localFiles } from '../../../platform/files/localFiles'
import { saveToDownloads } from '../../../platform/files/saveToDownloads'
import { shareOrFallback } from '../../../platform/share/shareOrFallback'
import { ContentPage } from '../../widgets/ContentPage'
import { SvgIcon } from '../../widgets/SvgIcon'
import { TapHigh } from '../../widgets/TapHigh'
import styles from './PdfPreviewWidget.module.css'
import { PdfView } from './PdfView'

export function PdfPreviewWidget({ path }: { path: string }) {
  // Doesn't use the opened PDF, so it also works while that is loading or has failed.
  const share = async () => {
    const file = await localFiles.file(path)
    const shared = { files: [file], text: file.name }
    await shareOrFallback(shared, () => saveToDownloads(file, file.name))
  }
  return (
    <ContentPage
      actions={
        <TapHigh className={styles.share} onTap={() => void share()} aria-label={S.current.share}>
          <SvgIcon name="ic_ppt_share" size={24} />
        </TapHigh>
      }
    >
      <div className={styles.content} data-whole-window="turned">
        <PdfView path={path} />
      </div>
    </ContentPage>
  )
}
