/*
 * Renders a cover with a spinner until the controller is `initialized`, and then hands the
 * controller a div to show the film in. A second effect tells the controller when the page is
 * covered. The glyph follows `initialized` and `playing`, so it stays hidden while the cover is
 * up.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useLayoutEffect, useRef } from 'react'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { whenCovered } from '../../core/navigator/whileInSight'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { Spinner } from '../../ui/widgets/Spinner'
import styles from './Films.module.css'
import type { VideoPlayerControllerX } from './VideoPlayerControllerX'

interface Props {
  controller: VideoPlayerControllerX
  coverUrl?: string
}

/** The film in its place: its cover until it is here, a glyph while it rests. */
export const FilmView = observer(function FilmView({ controller, coverUrl }: Props) {
  const page = useOwnRoute()
  const place = useRef<HTMLDivElement>(null)
  const { initialized, playing } = controller
  // The div is rendered in every state, so its ref is set by the time the effects run.
  useLayoutEffect(() => {
    if (initialized) return controller.showIn(place.current!)
  }, [controller, initialized])
  useEffect(() => whenCovered(page, () => controller.haltIn(place.current!)), [controller, page])
  return (
    <>
      <div ref={place} className={styles.film}>
        {!initialized && <Cover url={coverUrl} />}
      </div>
      <span className={styles.glyph} data-shown={initialized && !playing}>
        <PictureIcon name="logo_video_pause" size={50} />
      </span>
    </>
  )
})

/**
 * An empty or undefined `url` leaves just the spinner.
 */
function Cover({ url }: { url?: string | undefined }) {
  return (
    <>
      <Spinner size={30} />
      {url && <img src={url} alt="" />}
    </>
  )
}
