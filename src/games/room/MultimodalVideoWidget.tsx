import { observer } from 'mobx-react-lite'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import type { LoopingVideoPlayer } from '../../platform/media/LoopingVideoPlayer'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import {
  type GeneratedMedia,
  generatedMediaFadeOutMs,
  type MultimodalVideoLogic,
} from './MultimodalVideoLogic'
import styles from './MultimodalVideoWidget.module.css'

/** Shows generated images and videos on top of the game. A double tap closes them. */
export const MultimodalVideoWidget = observer(function MultimodalVideoWidget({
  media,
}: {
  media: MultimodalVideoLogic
}) {
  const { current } = media
  const [lastItem, setLastItem] = useState<GeneratedMedia>()
  useEffect(() => {
    if (current) return setLastItem(current)
    const timer = setTimeout(setLastItem, generatedMediaFadeOutMs, undefined)
    return () => clearTimeout(timer)
  }, [current])
  const isOpen = current !== undefined
  // The back handler below belongs to the game's page, because a sheet may be open on top of the game.
  const page = useOwnRoute()
  useEffect(
    () => (isOpen ? navigator.pushBackHandler(() => media.close(), page) : undefined),
    [isOpen, media, page],
  )
  const item = current ?? lastItem
  if (!item) return null
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: back closes it as well
    <div className={styles.layer} data-leaving={!isOpen || undefined} onDoubleClick={() => media.close()}>
      {item.video ? (
        <VideoView key={item.url} video={item.video} />
      ) : (
        <NetworkImage key={item.url} url={item.url} placeholder={null} fadesIn />
      )}
    </div>
  )
})

function VideoView({ video }: { video: LoopingVideoPlayer }) {
  const container = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => container.current!.replaceChildren(video.element), [video])
  return <div ref={container} className={styles.video} />
}
