import { page } from '../core/navigator/page'
import type { SlideDeck } from './slides/SlideDeck'
import type { SlideDeckActions } from './slides/SlideDeckActions'

/** The outline of slides on the whole screen; a tap beside it closes it. */
export const outlineDialog = page<{ data: unknown }>(
  '/JsonPPtLay',
  async () => (await import('./answer/OutlineDialog')).OutlineDialog,
  { kind: 'dialog' },
)

/** Lies below the button that opens it, whose top is given in pixels. */
export const slideDownloadMenu = page<{ top: number; actions: SlideDeckActions }>(
  '/SlideDownloadMenu',
  async () => (await import('./slides/SlideDownloadMenu')).SlideDownloadMenu,
  { kind: 'dialog', isAnimated: false },
)

/** One slide at a time, for a phone that is held sideways. */
export const slidePlayerPage = page<{ deck: SlideDeck }>(
  '/ChatAiSlidesLandscapePptPage',
  async () => (await import('./slides/ChatAiSlidesLandscapePptPage')).ChatAiSlidesLandscapePptPage,
)
