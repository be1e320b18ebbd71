import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { Global } from '../../core/environment/Global'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { shareOr } from '../../platform/share/shareOr'
import { copyLink } from '../../ui/feedback/copyLink'
import type { PictureName } from '../../ui/pictures/PictureName'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import type { FilmProps } from '../pages'
import { fullScreenVideo } from '../pages'
import { CloseButton } from './CloseButton'
import styles from './Films.module.css'
import { FilmView } from './FilmView'
import { VideoPlayerControllerX } from './VideoPlayerControllerX'

/** A wide film, and the way to try it on a large screen. */
export const VideoPlayPage = observer(function VideoPlayPage({ videoUrl, coverUrl, ratio }: FilmProps) {
  const [controller] = useState(() => new VideoPlayerControllerX())
  useEffect(() => {
    void controller.initPlayer(videoUrl)
    return () => controller.close()
  }, [controller, videoUrl])
  const openFullScreen = () => {
    if (controller.initialized) void fullScreenVideo.open({ controller, ratio })
  }
  return (
    <div className={styles.page}>
      <CloseButton />
      <div className={styles.area}>
        <FilmView controller={controller} coverUrl={coverUrl} />
        <button
          type="button"
          className={styles.tap}
          aria-label={S.current.play}
          onClick={() => controller.playPause()}
        />
      </div>
      <button type="button" className={styles.fullScreen} onClick={openFullScreen}>
        <PictureIcon name="icon_video_phone" size={16} />
        {S.current.fullScreen}
      </button>
      <DesktopPanel />
    </div>
  )
})

const DesktopPanel = observer(function DesktopPanel() {
  const link = `${Global.globalBaseUrl}?redirectType=pcGuide&messageType=subscribe`
  const count = (event: AnalyticEvent) => locator.find(AnalyticsManager).event(event, { type: 'subscribe' })
  const copy = () => {
    count(AnalyticEvent.subscribePlayCopylink)
    void copyLink(link)
  }
  const share = () => {
    count(AnalyticEvent.subscribePlayShare)
    void shareOr({ url: link }, () => copyLink(link))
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

function RoundButton({ icon, label, onTap }: { icon: PictureName; label: string; onTap: () => void }) {
  return (
    <button type="button" onClick={onTap}>
      <i>
        <PictureIcon name={icon} size={30} />
      </i>
      {label}
    </button>
  )
}
