import type { DescriptionItem } from '../../model/plan/SubscriptionPlan'
import { fullScreenVerticalVideo, videoPlayPage } from '../pages'

/** Wide films leave room for more; tall ones take the whole screen at once. */
export function openFeatureVideo({
  videoUrl = '',
  firstImageUrl = '',
  width,
  height,
}: DescriptionItem): void {
  const ratio = width && height && width > 0 && height > 0 ? width / height : 16 / 9
  const film = { videoUrl, coverUrl: firstImageUrl, ratio }
  void (ratio > 1 ? videoPlayPage : fullScreenVerticalVideo).open(film)
}
