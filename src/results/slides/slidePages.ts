import { page } from '../../core/navigator/page'
import type { DeckActions } from './DeckActions'
import type { SlideDeck } from './SlideDeck'

/** Lies below the button that opens it, whose top is given in pixels. */
export const slideDownloadMenu = page<{ top: number; actions: DeckActions }>(
  '/SlideDownloadMenu',
  async () => (await import('./SlideDownloadMenu')).SlideDownloadMenu,
  { kind: 'dialog', isAnimated: false },
)

/** One slide at a time, for a phone that is held sideways. */
export const slidePlayerPage = page<{ deck: SlideDeck }>(
  '/ChatAiSlidesLandscapePptPage',
  async () => (await import('./ChatAiSlidesLandscapePptPage')).ChatAiSlidesLandscapePptPage,
)
