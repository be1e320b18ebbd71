/*
 * Defines the sheet of sources, whose component is loaded through a dynamic import.
 */
import { page } from '../../core/navigator/page'
import type { Source } from './SourcesDialog'

export const sourcesDialog = page<{ sources: readonly Source[] }>(
  '/SourcesDialog',
  async () => (await import('./SourcesDialog')).SourcesDialog,
  { kind: 'sheet' },
)
