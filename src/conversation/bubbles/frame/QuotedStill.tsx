/*
 * Chooses between a drawing and real media by the kind of the quoted content. The kinds that need
 * no loading return first, then videos, and whatever is left is treated as an image. Videos and
 * images keep a drawing in their place until they have loaded, or if they can't be loaded.
 */
import type { Thumbnail } from '../../../model/message/thumbnailOf'
import { units } from '../../../ui/look/units'
import { VideoThumbnailWidget } from '../../../ui/media/video/VideoThumbnailWidget'
import type { PictureName } from '../../../ui/pictures/PictureName'
import { picture } from '../../../ui/pictures/picture'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import styles from './QuotedStill.module.css'

interface Props {
  of: Thumbnail
  width: number
  height: number
}

/** The small picture, or sign, of what a quoted message brings. */
export function QuotedStill({ of: { kind, url = '' }, width, height }: Props) {
  // Scales the height through `units`, while the width isn't set here.
  const drawing = (name: PictureName) => (
    <img className={styles.drawing} src={picture(name)} alt="" style={{ height: units(height) }} />
  )
  if (kind === 'slides') return drawing('icon_slides')
  if (kind === 'report') return drawing('groupChat_icon_report')
  if (kind === 'unknown') return drawing('reply_video_placeholder')
  if (kind === 'video') {
    // The same drawing is used for waiting and for failure, so a failed load causes no visible
    // change. A width of 44 allows a thumbnail up to 176 wide.
    const standIn = drawing('reply_video_placeholder')
    return (
      <span className={styles.still}>
        <VideoThumbnailWidget
          url={url}
          {...{ width, height }}
          // The pixels of a phone are smaller than those of its pages.
          maxWidth={width * 4}
          maxHeight={height * 4}
          placeholder={standIn}
          errorWidget={standIn}
        />
        <img className={styles.play} src={picture('ic_design_video')} alt="" />
      </span>
    )
  }
  // Chosen before the load starts, because the image needs it both as placeholder and as error
  // view.
  const standIn = drawing(kind === 'news' ? 'template_list_image_placeholder' : 'reply_image_placeholder')
  return (
    <span className={styles.still}>
      <NetworkImage url={url} {...{ width, height }} placeholder={standIn} errorView={standIn} />
    </span>
  )
}
