/*
 * Turns the JSON of a tool call into a line with the query and a row of sources. `parseWebSearch`
 * decides whether there is anything to show, and the component renders nothing without its result.
 * Each of the first sources gets a chip that opens its page, and a longer list also gets a button
 * that opens all of them in a dialog.
 */
import { hostOf } from '../../core/format/hostOf'
import { coercedText, listOf, parseJson, recordOf, required, strictly, text } from '../../core/json/Codec'
import { type ToolCallModel as ToolCall, ToolCallModel } from '../../model/answer/ToolCallModel'
import type { Source } from '../../ui/dialogs/SourcesDialog'
import { sourceWithFavicon } from '../../ui/dialogs/sourceWithFavicon'
import { openUrl } from '../../ui/media/web/openUrl'
import { sourcesDialog } from '../../ui/pages'
import { ErrorLay } from '../../ui/widgets/images/ErrorLay'
import { UrlImage } from '../../ui/widgets/images/UrlImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './RecommendLay.module.css'

const maxVisibleSources = 3

/** A web search by the assistant: its query and the sources it has found. */
export function RecommendLay({ data }: { data: unknown }) {
  const search = parseWebSearch(ToolCallModel.read(data))
  if (!search) return null
  const { query, sources } = search
  // The button shows the total, not the rest: with five sources it says 5, next to at most three
  // chips.
  const hasMore = sources.length > maxVisibleSources
  return (
    <div className={styles.search}>
      <p>
        Searching for {'\u00a0'}
        <strong>"{query}"</strong>
      </p>
      <div className={styles.sources}>
        {sources.slice(0, maxVisibleSources).map((source, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same page may appear twice
          <SourceChip key={index} source={source} />
        ))}
        {hasMore && (
          <TapHigh
            className={`${styles.source} ${styles.all}`}
            onTap={() => void sourcesDialog.open({ sources })}
          >
            + {sources.length} sources
          </TapHigh>
        )}
      </div>
    </div>
  )
}

function SourceChip({ source }: { source: Source }) {
  // A source without a host takes one of the three places but shows no chip, and no later source
  // moves up. It still counts in the total.
  if (!hostOf(source.url)) return null
  return (
    <TapHigh className={styles.source} onTap={() => openUrl(source)}>
      <UrlImage url={source.icon} width={16} height={16} radius={8} errorWidget={<ErrorLay />} />
      <span>{source.title}</span>
    </TapHigh>
  )
}

/**
 * A title may be a number or missing, but a URL must be text: a list with just `{ url: 5 }` is
 * rejected, and the search isn't shown.
 */
const SearchResults = strictly(listOf(recordOf({ url: required(text), title: coercedText })))

/** Undefined for other tools and invalid results. */
function parseWebSearch(call: ToolCall | undefined): { query: string; sources: Source[] } | undefined {
  // No result at all hides the search, while an empty one passes this check and is handled below.
  if (call?.tool_name !== 'tavily_search' || !call.tool_input || call.tool_result === undefined)
    return undefined
  const { query = '' } = call.tool_input
  // Empty text isn't JSON, so it has to be caught before parsing. The query then appears without
  // sources.
  if (!call.tool_result) return { query, sources: [] }
  const results = SearchResults.read(parseJson(call.tool_result))
  return results && { query, sources: results.map(sourceWithFavicon) }
}
