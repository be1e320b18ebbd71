import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useState } from 'react'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { whenCovered } from '../../core/navigator/whileInSight'
import { S } from '../../l10n/S'
import type { FilmProps } from '../pages'
import { CloseButton } from './CloseButton'
import styles from './Films.module.css'
import { FilmView } from './FilmView'
import { VideoPlayerControllerX } from './VideoPlayerControllerX'

/** A wide film that another page has lent: as large as the screen, on its side where that stays upright. */
export const FullScreenVideo = observer(function FullScreenVideo({
  controller,
  ratio,
}: {
  controller: VideoPlayerControllerX
  ratio: number
}) {
  useEffect(() => controller.play(), [controller])
  return (
    <Stage isWide ratio={ratio} onTap={() => controller.playPause()}>
      <FilmView controller={controller} />
    </Stage>
  )
})

/** A tall film begins by itself. */
export const FullScreenVerticalVideo = observer(function FullScreenVerticalVideo({
  videoUrl,
  coverUrl,
  ratio,
}: FilmProps) {
  const [controller] = useState(() => new VideoPlayerControllerX())
  const page = useOwnRoute()
  useEffect(() => {
    let isCovered = false
    const stopFollowing = whenCovered(page, () => {
      isCovered = true
    })
    void controller.initPlayer(videoUrl).then(() => isCovered || controller.play())
    return () => {
      stopFollowing()
      controller.close()
    }
  }, [controller, videoUrl, page])
  return (
    <Stage ratio={ratio} onTap={() => controller.playPause()}>
      <FilmView controller={controller} coverUrl={coverUrl} />
    </Stage>
  )
})

interface StageProps {
  isWide?: boolean
  ratio: number
  onTap: () => void
  children: ReactNode
}

function Stage({ isWide = false, ratio, onTap, children }: StageProps) {
  return (
    <div
      className={`${styles.stage} ${isWide ? styles.lying : styles.upright}`}
      data-whole-window={isWide || undefined}
    >
      <button type="button" className={styles.tap} aria-label={S.current.play} onClick={onTap} />
      <div className={styles.box} style={{ aspectRatio: ratio, ['--ratio' as string]: ratio }}>
        {children}
      </div>
      <CloseButton />
    </div>
  )
}
