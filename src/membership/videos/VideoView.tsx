/*
 * Gives the controller's video element a place in the page, and covers the time before it has
 * loaded with a spinner and an image. The element is moved in by the controller rather than
 * rendered by React, which is why one video can travel between two pages. Leaving the view moves
 * it back to where it was.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useLayoutEffect, useRef } from 'react'
import { onPageHidden } from '../../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { Spinner } from '../../ui/widgets/Spinner'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import type { VideoPlayerControllerX } from './VideoPlayerControllerX'
import styles from './Videos.module.css'

interface Props {
  controller: VideoPlayerControllerX
  coverUrl?: string
}

/** Shows the video, its cover image until it has loaded, and an icon while it is paused. */
export const VideoView = observer(function VideoView({ controller, coverUrl }: Props) {
  const page = useOwnRoute()
  const container = useRef<HTMLDivElement>(null)
  const { initialized, playing } = controller
  // React has already removed the cover when this runs, and the browser hasn't painted yet, so no
  // empty frame shows between the two.
  useLayoutEffect(() => {
    if (initialized) return controller.attachTo(container.current!)
  }, [controller, initialized])
  // `pauseIn` checks the container, so a page covered by the full-screen view doesn't pause the
  // video it has just lent.
  useEffect(() => onPageHidden(page, () => controller.pauseIn(container.current!)), [controller, page])
  return (
    <>
      <div ref={container} className={styles.video}>
        {!initialized && <Cover url={coverUrl} />}
      </div>
      <span className={styles.pausedIcon} data-shown={initialized && !playing}>
        <SvgIcon name="logo_video_pause" size={50} />
      </span>
    </>
  )
})

function Cover({ url }: { url?: string | undefined }) {
  return (
    <>
      <Spinner size={30} />
      {url && <img src={url} alt="" />}
    </>
  )
}
