import { faviconUrl } from '../../core/environment/faviconUrl'
import type { Source } from '../../ui/dialogs/SourcesDialog'

/** Parses the results of a web search, which are listed as "Title: …", "Content: …" and "URL: …". */
export function parseWebSearchResults(text: string): Source[] {
  return text.split(/(?=Title:\s*)/).flatMap((block) => {
    const title = /Title:\s*(.+?)(?=\n(?:Content|URL):|$)/s.exec(block)?.[1]
    const url = /URL:\s*(\S+)/.exec(block)?.[1]
    if (!title && !url) return []
    return [{ title: title?.trim() ?? 'Untitled', url: url ?? '', icon: faviconUrl(url ?? '') }]
  })
}
