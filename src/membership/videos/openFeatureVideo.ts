import type { DescriptionItem } from '../../model/plan/SubscriptionPlan'
import { fullScreenVerticalVideoPage, videoWithDesktopLinkPage } from '../pages'

/** Opens portrait videos in full screen, and landscape videos on a page with additional content. */
export function openFeatureVideo({
  videoUrl = '',
  firstImageUrl = '',
  width,
  height,
}: DescriptionItem): void {
  const ratio = width && height && width > 0 && height > 0 ? width / height : 16 / 9
  const video = { videoUrl, coverUrl: firstImageUrl, ratio }
  const isLandscape = ratio > 1
  void (isLandscape ? videoWithDesktopLinkPage : fullScreenVerticalVideoPage).open(video)
}
