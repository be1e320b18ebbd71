import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { fileCache } from '../../platform/files/FileCache'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'
import { visibleWindowSize } from '../../ui/screen/visibleWindowSize'
import styles from './GameBackground.module.css'
import { GameBgVideoLay } from './GameBgVideoLay'
import type { GameSceneMedia } from './GameSceneMedia'

/** The image or video behind a game. Keeps its height when the keyboard opens. */
export const GameBackground = observer(function GameBackground({ scene }: { scene: GameSceneMedia }) {
  const height = useHeightWithoutKeyboard()
  return (
    <div className={styles.scene} style={{ height }}>
      <CrossfadeImage url={scene.background} />
      {scene.hasVideo && <GameBgVideoLay key={scene.videoKey} className={styles.video!} />}
      <div className={styles.shade} />
    </div>
  )
})

/** Keeps the previous image below the new one while that fades in. */
function CrossfadeImage({ url }: { url: string }) {
  const [images, setImages] = useState<readonly { url: string; source: string }[]>([])
  const [failedUrl, setFailedUrl] = useState('')
  const [attempt, setAttempt] = useState(0)
  const hasFailed = failedUrl !== '' && failedUrl === url
  useRetryWhenOnline(hasFailed ? () => setAttempt((count) => count + 1) : undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt loads the image again
  useEffect(() => {
    if (!url) return setImages([])
    let isCurrent = true
    fileCache.url(url).then(
      (source) => {
        if (!isCurrent) return
        setImages((previous) => [...previous.slice(-1), { url, source }])
        setFailedUrl('')
      },
      () => isCurrent && setFailedUrl(url),
    )
    return () => {
      isCurrent = false
    }
  }, [url, attempt])
  return images.map((image) => <img key={image.url} className={styles.image} src={image.source} alt="" />)
}

/** The window's largest height since the phone was last rotated. The keyboard makes it smaller. */
function useHeightWithoutKeyboard(): number {
  const [height, setHeight] = useState(visibleWindowSize().height)
  useEffect(() => {
    let previous = visibleWindowSize()
    const handleResize = () => {
      const size = visibleWindowSize()
      const isRotated = size.width !== previous.width
      previous = size
      setHeight((height) => (isRotated ? size.height : Math.max(height, size.height)))
    }
    window.addEventListener('resize', handleResize)
    return () => window.removeEventListener('resize', handleResize)
  }, [])
  return height
}
