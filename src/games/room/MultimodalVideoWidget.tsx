import { observer } from 'mobx-react-lite'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import type { VideoPlayerController } from '../../platform/media/VideoPlayerController'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { fadeOutMs, type GeneratedMedia, type MultimodalVideoLogic } from './MultimodalVideoLogic'
import styles from './MultimodalVideoWidget.module.css'

/** Covers the room with what was made for the story. Two taps lead back to it. */
export const MultimodalVideoWidget = observer(function MultimodalVideoWidget({
  media,
}: {
  media: MultimodalVideoLogic
}) {
  const { current } = media
  const [shown, setShown] = useState<GeneratedMedia>()
  useEffect(() => {
    if (current) return setShown(current)
    const timer = setTimeout(setShown, fadeOutMs, undefined)
    return () => clearTimeout(timer)
  }, [current])
  const isOpen = current !== undefined
  // A sheet may lie over the room when it comes.
  const page = useOwnRoute()
  useEffect(
    () => (isOpen ? navigator.pushBackHandler(() => media.close(), page) : undefined),
    [isOpen, media, page],
  )
  const item = current ?? shown
  if (!item) return null
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: back closes it as well
    <div className={styles.layer} data-leaving={!isOpen || undefined} onDoubleClick={() => media.close()}>
      {item.video ? (
        <VideoView key={item.url} film={item.video} />
      ) : (
        <NetworkImage key={item.url} url={item.url} placeholder={null} fadesIn />
      )}
    </div>
  )
})

function VideoView({ film: video }: { film: VideoPlayerController }) {
  const place = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => place.current!.replaceChildren(video.element), [video])
  return <div ref={place} className={styles.film} />
}
