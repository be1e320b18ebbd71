/*
 * Frame for a media viewer, with a back button and an optional download button above the content.
 * The caller owns the drag controller, which gets attached to the whole sheet, so that the content
 * can share it. Without onDownload, the download button is left out.
 */
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { SvgIcon } from '../../widgets/SvgIcon'
import { TapHigh } from '../../widgets/TapHigh'
import { cancelAllDownloads } from '../download/downloadMedia'
import type { DragToDismiss } from '../viewer/DragToDismiss'
import styles from './MediaViewerSheet.module.css'

interface Props {
  drag: DragToDismiss
  /** Undefined for items that can't be saved. */
  onDownload: (() => void) | undefined
  children: ReactNode
}

/** The sheet that contains a media viewer. Closing it cancels all downloads. */
export const MediaViewerSheet = observer(function MediaViewerSheet({ drag, onDownload, children }: Props) {
  // Returns cancelAllDownloads as the cleanup instead of calling it, so it runs on unmount. That
  // covers each way of closing the sheet, not just the back button.
  useEffect(() => cancelAllDownloads, [])
  return (
    <section ref={drag.attach} className={styles.sheet} data-whole-window="turned">
      <h2 hidden>{S.current.preview}</h2>
      <header className={styles.bar}>
        <TapHigh className={styles.button} onTap={() => navigator.pop()} aria-label={S.current.back}>
          <SvgIcon name="icon_back" size={24} color="#fff" />
        </TapHigh>
        {onDownload && (
          <TapHigh className={styles.button} onTap={onDownload} aria-label={S.current.download}>
            <SvgIcon name="ic_ppt_download" size={24} />
          </TapHigh>
        )}
      </header>
      {children}
    </section>
  )
})
