/*
 * Shows the web pages in a search result as a card with a row of tags. `SearchWeb` turns text into
 * sources and leaves the drawing to `Reading`. Up to three sources get a tag that opens the page;
 * one more tag counts the others and opens a dialog with all sources.
 */
import { siteName } from '../../model/answer/SourceTag'
import type { Source } from '../../ui/dialogs/SourcesDialog'
import { openWebPage } from '../../ui/media/web/openWebPage'
import { sourcesDialog } from '../../ui/pages'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { Globe, SiteIcon } from './SiteIcon'
import styles from './Sources.module.css'
import { searchWebResults } from './searchWebResults'

/** What the assistant has read on the web. */
export function SearchWeb({ text }: { text: string }) {
  // Blank text gives no card. Text that yields no sources does give one, with only the label in
  // it.
  return text.trim() ? <Reading sources={searchWebResults(text)} label="Web Content" /> : null
}

const shown = 3

/** `label` stands in for pages that aren't there. */
export function Reading({ sources, label }: { sources: readonly Source[]; label: string }) {
  // Zero or negative for up to three sources, and then there is no counter. Five sources give "+2
  // sources".
  const others = sources.length - shown
  return (
    <div className={styles.card}>
      <h3>
        <Globe />
        Reading
      </h3>
      {sources.length === 0 ? (
        <p>
          <Globe />
          {label}
        </p>
      ) : (
        <div className={styles.row}>
          {sources.slice(0, shown).map((source, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: one page may be named twice
            <SiteTag key={index} source={source} />
          ))}
          {others > 0 && (
            <TapHigh
              className={`${styles.tag} ${styles.others}`}
              onTap={() => void sourcesDialog.open({ sources })}
            >
              +{others} sources
            </TapHigh>
          )}
        </div>
      )}
    </div>
  )
}

/**
 * In characters, not counting the dots: a name of 15 stays whole, and one of 16 is cut to 15 plus
 * "...".
 */
const longest = 15

function SiteTag({ source }: { source: Source }) {
  const { url, title, icon } = source
  // Without a URL the name is empty as well, so the tag has just an icon and no tap handler.
  const name = url && siteName(url, title)
  return (
    <TapHigh className={styles.tag} onTap={url ? () => openWebPage(source) : undefined}>
      <SiteIcon url={icon} />
      {name.length > longest ? `${name.slice(0, longest)}...` : name}
    </TapHigh>
  )
}
