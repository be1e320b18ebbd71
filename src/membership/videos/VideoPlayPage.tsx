/*
 * Plays a video inside the page and offers to open it in full screen or to pass on a link for
 * desktop use. The page owns the controller: it creates it, starts loading and disposes of it on
 * closing. The full-screen page gets the same controller, so the video element moves there and
 * back without loading again. The desktop panel is independent of the video and reports each tap
 * to analytics.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { Global } from '../../core/environment/Global'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { shareOrFallback } from '../../platform/share/shareOrFallback'
import { copyLink } from '../../ui/feedback/copyLink'
import type { SvgName } from '../../ui/pictures/SvgName'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import type { VideoPageProps } from '../pages'
import { fullScreenLandscapeVideoPage } from '../pages'
import { CloseButton } from './CloseButton'
import { VideoPlayerControllerX } from './VideoPlayerControllerX'
import styles from './Videos.module.css'
import { VideoView } from './VideoView'

/** Plays a landscape video, and offers a link for trying the feature on a desktop computer. */
export const VideoPlayPage = observer(function VideoPlayPage({ videoUrl, coverUrl, ratio }: VideoPageProps) {
  // The initializer function keeps one controller across renders; calling the constructor directly
  // would create an unused one on each render.
  const [controller] = useState(() => new VideoPlayerControllerX())
  useEffect(() => {
    // Loading doesn't start playback, so the video waits for a tap on this page.
    void controller.initPlayer(videoUrl)
    return () => controller.dispose()
  }, [controller, videoUrl])
  const openFullScreen = () => {
    // Before the video has loaded, a tap does nothing, since there is no picture to hand over yet.
    if (controller.initialized) void fullScreenLandscapeVideoPage.open({ controller, ratio })
  }
  return (
    <div className={styles.page}>
      <CloseButton />
      <div className={styles.area}>
        <VideoView controller={controller} coverUrl={coverUrl} />
        <button
          type="button"
          className={styles.tap}
          aria-label={S.current.play}
          onClick={() => controller.playPause()}
        />
      </div>
      <button type="button" className={styles.fullScreen} onClick={openFullScreen}>
        <SvgIcon name="icon_video_phone" size={16} />
        {S.current.fullScreen}
      </button>
      <DesktopPanel />
    </div>
  )
})

const DesktopPanel = observer(function DesktopPanel() {
  // Both buttons pass on this same link, so copying and sharing lead to the same place.
  const link = `${Global.globalBaseUrl}?redirectType=pcGuide&messageType=subscribe`
  const trackEvent = (event: AnalyticEvent) =>
    locator.find(AnalyticsManager).event(event, { type: 'subscribe' })
  // The event is sent before the link is copied, so it counts taps and not successful copies.
  const copy = () => {
    trackEvent(AnalyticEvent.subscribePlayCopylink)
    void copyLink(link)
  }
  // Copying the link is handed over as the fallback for sharing.
  const share = () => {
    trackEvent(AnalyticEvent.subscribePlayShare)
    void shareOrFallback({ url: link }, () => copyLink(link))
  }
  return (
    <section className={styles.desktop}>
      <h2>{S.current.unlockFullFeaturesOnDesktop}</h2>
      <div>
        <RoundButton icon="mine_code_link" label={S.current.copyLink} onTap={copy} />
        <RoundButton icon="ic_chart_top_share" label={S.current.shareLink} onTap={share} />
      </div>
    </section>
  )
})

function RoundButton({ icon, label, onTap }: { icon: SvgName; label: string; onTap: () => void }) {
  return (
    <button type="button" onClick={onTap}>
      <i>
        <SvgIcon name={icon} size={30} />
      </i>
      {label}
    </button>
  )
}
