/*
 * Parses sources from JSON and lists the first three as links with icon and name. The number of
 * the others follows as plain text, which can't be tapped.
 */
import { parseSources } from '../../model/answer/SourceTag'
import { openUrl } from '../../ui/media/web/openUrl'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { SiteIcon } from './SiteIcon'
import styles from './Sources.module.css'

const maxVisible = 3

/** Web pages that the assistant has found. */
export function SourceLinks({ json }: { json: string }) {
  // If parsing gives no list, this counts as no sources, and nothing is rendered.
  const sources = parseSources(json) ?? []
  // Five sources give "+ 2 sources"; up to three give no counter, as the result isn't positive.
  const hiddenCount = sources.length - maxVisible
  if (sources.length === 0) return null
  return (
    <div className={styles.links}>
      {sources.slice(0, maxVisible).map(({ name, url, favicon }, index) => (
        <TapHigh
          // biome-ignore lint/suspicious/noArrayIndexKey: the same page may appear twice
          key={index}
          className={styles.link}
          onTap={url ? () => openUrl({ url, title: name }) : undefined}
        >
          <SiteIcon url={favicon} size={20} />
          <span>{name}</span>
        </TapHigh>
      ))}
      {hiddenCount > 0 && <span className={styles.otherLinks}>+ {hiddenCount} sources</span>}
    </div>
  )
}
