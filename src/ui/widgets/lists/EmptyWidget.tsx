/*
 * Shows a picture followed by a text, for a list without items.
 */
import { scaledLength } from '../../look/scaledLength'
import type { SvgName } from '../../pictures/SvgName'
import { svgUrl } from '../../pictures/svgUrl'
import styles from './EmptyWidget.module.css'

interface Props {
  image: SvgName
  imageWidth: number
  text: string
  /**
   * Space above the picture, in the same unscaled units as `imageWidth`; both go through
   * `scaledLength`.
   */
  topPadding: number
}

/** Empty state of a list. */
export function EmptyWidget({ image, imageWidth, text, topPadding }: Props) {
  return (
    <div className={styles.empty} style={{ paddingTop: scaledLength(topPadding) }}>
      <img src={svgUrl(image)} alt="" style={{ width: scaledLength(imageWidth) }} />
      {text}
    </div>
  )
}
