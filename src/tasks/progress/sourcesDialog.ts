import { page } from '../../core/navigator/page'
import type { Source } from '../../ui/dialogs/SourcesDialog'

/** All pages of a web search. */
export const sourcesDialog = page<{ sources: readonly Source[] }>(
  '/SourcesDialog',
  async () => (await import('../../ui/dialogs/SourcesDialog')).SourcesDialog,
  { kind: 'sheet' },
)
