/*
 * Lists the web pages behind an answer in a titled sheet, with one row for each source in the
 * order given. The sheet's title starts with their number, and a tap on a row hands its source to
 * `openUrl`.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { openUrl } from '../media/web/openUrl'
import { ErrorLay } from '../widgets/images/ErrorLay'
import { UrlImage } from '../widgets/images/UrlImage'
import { TapHigh } from '../widgets/TapHigh'
import styles from './SourcesDialog.module.css'
import { TitledSheet } from './TitledSheet'

/** Web page that an answer is based on. */
export interface Source {
  title: string
  url: string
  /**
   * URL of the image at the start of the row, not the name of a built-in icon.
   */
  icon: string
}

/**
 * Three sources give a title that starts with "3". An empty list gives "0" and a sheet without
 * rows.
 */
export const SourcesDialog = observer(function SourcesDialog({ sources }: { sources: readonly Source[] }) {
  return (
    <TitledSheet title={`${sources.length} ${S.current.searchSources}`}>
      {sources.map((source, index) => (
        <SourceRow
          // biome-ignore lint/suspicious/noArrayIndexKey: the same page can be listed twice
          key={index}
          source={source}
          onTap={() => openUrl(source)}
        />
      ))}
    </TitledSheet>
  )
})

/**
 * The icon's radius is half its size, 12 of 24, which makes it round. `ErrorLay` is the image's
 * error widget.
 */
function SourceRow({ source, onTap }: { source: Source; onTap: () => void }) {
  return (
    <TapHigh className={styles.row} onTap={onTap}>
      <UrlImage url={source.icon} width={24} height={24} radius={12} errorWidget={<ErrorLay />} />
      <div className={styles.texts}>
        <h3>{source.title}</h3>
        <p>{source.url}</p>
      </div>
    </TapHigh>
  )
}
