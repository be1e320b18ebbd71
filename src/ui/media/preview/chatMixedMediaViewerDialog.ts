import { page } from '../../../core/navigator/page'
import type { MixedMediaItem } from './MixedMediaItem'

/** Found pictures and films, one at a time, each with its source. There has to be one. */
export const chatMixedMediaViewerDialog = page<{
  items: readonly MixedMediaItem[]
  initialIndex: number
  /** Stands below all of them. */
  title: string
}>(
  '/ChatMixedMediaViewerDialog',
  async () => (await import('./ChatMixedMediaViewerWidget')).ChatMixedMediaViewerWidget,
  { kind: 'sheet' },
)
