/*
 * Declares the routes for playing videos, each of which imports its component only when its loader
 * runs. Two of them take a video's URLs and ratio, but the landscape one takes a controller, so
 * its caller must already have one.
 */
import { page } from '../core/navigator/page'
import type { VideoPlayerControllerX } from './videos/VideoPlayerControllerX'

export interface VideoPageProps {
  videoUrl: string
  coverUrl: string
  /** Width divided by height. */
  ratio: number
}

export const videoWithDesktopLinkPage = page<VideoPageProps>(
  '/VideoPlayPage',
  async () => (await import('./videos/VideoPlayPage')).VideoPlayPage,
)

export const fullScreenVerticalVideoPage = page<VideoPageProps>(
  '/FullScreenVerticalVideo',
  async () => (await import('./videos/FullScreenVideo')).FullScreenVerticalVideo,
)

export const fullScreenLandscapeVideoPage = page<{ controller: VideoPlayerControllerX; ratio: number }>(
  '/FullScreenVideo',
  async () => (await import('./videos/FullScreenVideo')).FullScreenVideo,
  { slidesUp: true },
)
