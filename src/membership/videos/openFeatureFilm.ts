/*
 * Chooses a page for a feature's film by its shape and opens it with the address, cover and ratio.
 * The pages import their components on demand, so the player code loads only when needed.
 */
import { page } from '../../core/navigator/page'
import type { DescriptionItem } from '../../model/plan/SubscriptionPlan'
import type { VideoPlayerControllerX } from './VideoPlayerControllerX'

export interface FilmProps {
  videoUrl: string
  coverUrl: string
  /** Its width by its height. */
  ratio: number
}

const videoPlayPage = page<FilmProps>(
  '/VideoPlayPage',
  async () => (await import('./VideoPlayPage')).VideoPlayPage,
)
const fullScreenVerticalVideo = page<FilmProps>(
  '/FullScreenVerticalVideo',
  async () => (await import('./FullScreenVideo')).FullScreenVerticalVideo,
)
/**
 * Takes a running controller instead of an address, so the film continues without loading again.
 */
export const fullScreenVideo = page<{ controller: VideoPlayerControllerX; ratio: number }>(
  '/FullScreenVideo',
  async () => (await import('./FullScreenVideo')).FullScreenVideo,
  { isRising: true },
)

/** Wide films leave room for more; tall ones take the whole screen at once. */
export function openFeatureFilm({ videoUrl = '', firstImageUrl = '', width, height }: DescriptionItem): void {
  // 1920 by 1080 gives about 1.78 and opens the wide page, while 1080 by 1920 gives 0.5625 and
  // opens the tall one, as does a square. An unknown or zero size counts as 16 to 9.
  const ratio = width && height && width > 0 && height > 0 ? width / height : 16 / 9
  const film = { videoUrl, coverUrl: firstImageUrl, ratio }
  void (ratio > 1 ? videoPlayPage : fullScreenVerticalVideo).open(film)
}
