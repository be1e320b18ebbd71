/*
 * Turns the text of a web search into a card with up to three tappable site tags.
 * `WebSearchResults` parses the text and hands the sources to `ReadingCard`, which draws a
 * `SiteTag` for each of the first three and puts the rest behind a counter that opens a sheet with
 * the full list. `ReadingCard` does no parsing, so other code can use it with sources of its own.
 */
import { siteName } from '../../model/answer/SourceTag'
import type { Source } from '../../ui/dialogs/SourcesDialog'
import { openUrl } from '../../ui/media/web/openUrl'
import { sourcesDialog } from '../../ui/pages'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { parseWebSearchResults } from './parseWebSearchResults'
import { GlobeIcon, SiteIcon } from './SiteIcon'
import styles from './Sources.module.css'

/** Web pages that the assistant has read. */
export function WebSearchResults({ text }: { text: string }) {
  // Blank text renders nothing at all. Text without any recognizable result still gives a card,
  // with the label in place of the tags.
  return text.trim() ? <ReadingCard sources={parseWebSearchResults(text)} label="Web Content" /> : null
}

const maxVisible = 3

/** Shows `label` if there are no sources. */
export function ReadingCard({ sources, label }: { sources: readonly Source[]; label: string }) {
  // Zero or negative for up to three sources, so the counter needs the `> 0` check: 4 sources give
  // 1, but 2 give -1.
  const hiddenCount = sources.length - maxVisible
  return (
    <div className={styles.card}>
      <h3>
        <GlobeIcon />
        Reading
      </h3>
      {sources.length === 0 ? (
        <p>
          <GlobeIcon />
          {label}
        </p>
      ) : (
        <div className={styles.row}>
          {sources.slice(0, maxVisible).map((source, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the same page may appear twice
            <SiteTag key={index} source={source} />
          ))}
          {hiddenCount > 0 && (
            <TapHigh
              className={`${styles.tag} ${styles.others}`}
              onTap={() => void sourcesDialog.open({ sources })}
            >
              +{hiddenCount} sources
            </TapHigh>
          )}
        </div>
      )}
    </div>
  )
}

/**
 * The dots come on top of this length: `news.example.com` has 16 characters and becomes
 * `news.example.co...`.
 */
const maxLabelLength = 15

function SiteTag({ source }: { source: Source }) {
  const { url, title, icon } = source
  // An empty `url` makes `name` an empty string too, so reading its length below still works. Such
  // a tag shows no name and doesn't react to taps.
  const name = url && siteName(url, title)
  return (
    <TapHigh className={styles.tag} onTap={url ? () => openUrl(source) : undefined}>
      <SiteIcon url={icon} />
      {name.length > maxLabelLength ? `${name.slice(0, maxLabelLength)}...` : name}
    </TapHigh>
  )
}
