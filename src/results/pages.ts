import { page } from '../core/navigator/page'
import type { SlideDeck } from './slides/SlideDeck'
import type { SlideDeckActions } from './slides/SlideDeckActions'

/** The outline of slides in full screen. */
export const slideOutlineDialog = page<{ data: unknown }>(
  '/JsonPPtLay',
  async () => (await import('./answer/SlideOutlineDialog')).SlideOutlineDialog,
  { kind: 'dialog' },
)

/** `top` is the position of the button that opens the menu, in px. */
export const slideDownloadMenu = page<{ top: number; actions: SlideDeckActions }>(
  '/SlideDownloadMenu',
  async () => (await import('./slides/SlideDownloadMenu')).SlideDownloadMenu,
  { kind: 'dialog', isAnimated: false },
)

/** Shows one slide at a time, for a phone that is held sideways. */
export const landscapeSlidesPage = page<{ deck: SlideDeck }>(
  '/ChatAiSlidesLandscapePptPage',
  async () => (await import('./slides/ChatAiSlidesLandscapePptPage')).ChatAiSlidesLandscapePptPage,
)
