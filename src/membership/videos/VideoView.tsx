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

/** The film in its place: its cover until it is here, a glyph while it rests. */
export const VideoView = observer(function FilmView({ controller, coverUrl }: Props) {
  const page = useOwnRoute()
  const place = useRef<HTMLDivElement>(null)
  const { initialized, playing } = controller
  useLayoutEffect(() => {
    if (initialized) return controller.attachTo(place.current!)
  }, [controller, initialized])
  useEffect(() => onPageHidden(page, () => controller.pauseIn(place.current!)), [controller, page])
  return (
    <>
      <div ref={place} className={styles.film}>
        {!initialized && <Cover url={coverUrl} />}
      </div>
      <span className={styles.glyph} data-shown={initialized && !playing}>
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
