import type { Thumbnail } from '../../../model/message/thumbnailOf'
import { scaledLength } from '../../../ui/look/scaledLength'
import { VideoThumbnailWidget } from '../../../ui/media/video/VideoThumbnailWidget'
import type { SvgName } from '../../../ui/pictures/SvgName'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import styles from './QuoteThumbnail.module.css'

interface Props {
  thumbnail: Thumbnail
  width: number
  height: number
}

/** The small picture, or sign, of what a quoted message brings. */
export function QuoteThumbnail({ thumbnail: { kind, url = '' }, width, height }: Props) {
  const drawing = (name: SvgName) => (
    <img className={styles.drawing} src={svgUrl(name)} alt="" style={{ height: scaledLength(height) }} />
  )
  if (kind === 'slides') return drawing('icon_slides')
  if (kind === 'report') return drawing('groupChat_icon_report')
  if (kind === 'unknown') return drawing('reply_video_placeholder')
  if (kind === 'video') {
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
        <img className={styles.play} src={svgUrl('ic_design_video')} alt="" />
      </span>
    )
  }
  const standIn = drawing(kind === 'news' ? 'template_list_image_placeholder' : 'reply_image_placeholder')
  return (
    <span className={styles.still}>
      <NetworkImage url={url} {...{ width, height }} placeholder={standIn} errorView={standIn} />
    </span>
  )
}
