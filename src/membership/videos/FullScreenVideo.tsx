/*
 * Provides two full-screen players that share one frame, where a tap anywhere on the video toggles
 * playback. The landscape player borrows a controller from another page and never disposes of it,
 * whereas the portrait player creates its own, loads the video and disposes of it when it closes.
 */
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useState } from 'react'
import { onPageHidden } from '../../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { S } from '../../l10n/S'
import type { VideoPageProps } from '../pages'
import { CloseButton } from './CloseButton'
import { VideoPlayerControllerX } from './VideoPlayerControllerX'
import styles from './Videos.module.css'
import { VideoView } from './VideoView'

/** Shows another page's landscape video in full screen, rotated by 90° if the screen is in portrait orientation. */
export const FullScreenVideo = observer(function FullScreenVideo({
  controller,
  ratio,
}: {
  controller: VideoPlayerControllerX
  ratio: number
}) {
  // Runs after the layout effect of `VideoView` has moved the video here. If the video hasn't
  // loaded, `play` does nothing.
  useEffect(() => controller.play(), [controller])
  return (
    <FullScreenFrame isLandscape ratio={ratio} onTap={() => controller.playPause()}>
      <VideoView controller={controller} />
    </FullScreenFrame>
  )
})

/** Plays a portrait video in full screen as soon as it has loaded. */
export const FullScreenVerticalVideo = observer(function FullScreenVerticalVideo({
  videoUrl,
  coverUrl,
  ratio,
}: VideoPageProps) {
  const [controller] = useState(() => new VideoPlayerControllerX())
  const page = useOwnRoute()
  useEffect(() => {
    // Loading can end after another page has covered this one, and the video must not start out of
    // sight then. The flag is never reset, so after that a tap has to start it.
    let isCovered = false
    const stopObserving = onPageHidden(page, () => {
      isCovered = true
    })
    void controller.initPlayer(videoUrl).then(() => isCovered || controller.play())
    // Disposing also ends a wait for the network. `initialized` then stays false, so the `play`
    // call that follows has no effect.
    return () => {
      stopObserving()
      controller.dispose()
    }
  }, [controller, videoUrl, page])
  return (
    <FullScreenFrame ratio={ratio} onTap={() => controller.playPause()}>
      <VideoView controller={controller} coverUrl={coverUrl} />
    </FullScreenFrame>
  )
})

interface FullScreenFrameProps {
  isLandscape?: boolean
  ratio: number
  onTap: () => void
  children: ReactNode
}

function FullScreenFrame({ isLandscape = false, ratio, onTap, children }: FullScreenFrameProps) {
  // The attribute is undefined rather than false for portrait videos, because React would write a
  // false `data-` attribute as the text "false".
  return (
    <div
      className={`${styles.stage} ${isLandscape ? styles.landscape : styles.portrait}`}
      data-whole-window={isLandscape || undefined}
    >
      <button type="button" className={styles.tap} aria-label={S.current.play} onClick={onTap} />
      <div className={styles.box} style={{ aspectRatio: ratio, ['--ratio' as string]: ratio }}>
        {children}
      </div>
      <CloseButton />
    </div>
  )
}
