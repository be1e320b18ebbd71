/*
 * Draws a tappable card with a cover above a title and a small sign. One flag picks both the
 * cover's placeholder and the sign, so nothing else here differs between slides and reports. The
 * card opens nothing by itself: a tap goes to the caller's `onTap`.
 */
import { PictureIcon } from '../../../ui/widgets/PictureIcon'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { Cover } from '../cover/Cover'
import type { BodyProps } from '../frame/BodyProps'
import styles from './DocumentCard.module.css'

interface Props extends BodyProps {
  isSlides: boolean
  /** Addresses of pictures, the best first. */
  covers: readonly (string | undefined)[]
  title: string
  onTap: () => void
}

/** A report or a slide deck, to be opened. */
export function DocumentCard({ message, isSlides, covers, title, onTap }: Props) {
  return (
    <TapHigh className={styles.card} onTap={onTap}>
      <Cover message={message} urls={covers} standIn={isSlides ? 'ppt_placeholder' : 'report_placeholder'} />
      <p className={styles.title}>
        <span>{title}</span>
        <PictureIcon name={isSlides ? 'icon_ppt_new' : 'icon_report_new'} size={16} />
      </p>
    </TapHigh>
  )
}
