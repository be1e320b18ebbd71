import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { fileCache } from '../../platform/files/FileCache'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'
import { windowSize } from '../../ui/screen/windowSize'
import styles from './GameBackground.module.css'
import { GameBgVideoLay } from './GameBgVideoLay'
import type { GameScene } from './GameScene'

/** The scene in which the story plays. It stays as high as it was when the keyboard comes. */
export const GameBackground = observer(function GameBackground({ scene }: { scene: GameScene }) {
  const height = useHeightWithoutKeyboard()
  return (
    <div className={styles.scene} style={{ height }}>
      <CrossfadeImage url={scene.background} />
      {scene.hasVideo && <GameBgVideoLay key={scene.videoKey} className={styles.film!} />}
      <div className={styles.shade} />
    </div>
  )
})

/** The one before stays beneath until the new one has come up. */
function CrossfadeImage({ url }: { url: string }) {
  const [shown, setShown] = useState<readonly { url: string; source: string }[]>([])
  const [missing, setMissing] = useState('')
  const [attempt, setAttempt] = useState(0)
  useRetryWhenOnline(missing && missing === url ? () => setAttempt((count) => count + 1) : undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt loads it again
  useEffect(() => {
    if (!url) return setShown([])
    let isWanted = true
    fileCache.url(url).then(
      (source) => {
        if (!isWanted) return
        setShown((before) => [...before.slice(-1), { url, source }])
        setMissing('')
      },
      () => isWanted && setMissing(url),
    )
    return () => {
      isWanted = false
    }
  }, [url, attempt])
  return shown.map((picture) => (
    <img key={picture.url} className={styles.picture} src={picture.source} alt="" />
  ))
}

function useHeightWithoutKeyboard(): number {
  const [height, setHeight] = useState(windowSize().height)
  useEffect(() => {
    let before = windowSize()
    const resized = () => {
      const now = windowSize()
      const isTurned = now.width !== before.width
      before = now
      setHeight((height) => (isTurned ? now.height : Math.max(height, now.height)))
    }
    window.addEventListener('resize', resized)
    return () => window.removeEventListener('resize', resized)
  }, [])
  return height
}
