/*
 * Picks a picture by the kind of the quoted content. Slides, reports and unknown content get just
 * an icon, and their URL isn't used. Videos get a thumbnail with a play mark, and the remaining
 * kinds load an image. An icon also stands in while media is loading or after it has failed.
 */
import type { QuoteMedia } from '../../../model/message/getQuoteMedia'
import { scaledLength } from '../../../ui/look/scaledLength'
import { VideoThumbnailWidget } from '../../../ui/media/video/VideoThumbnailWidget'
import type { SvgName } from '../../../ui/pictures/SvgName'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import styles from './QuoteThumbnail.module.css'

interface Props {
  thumbnail: QuoteMedia
  width: number
  height: number
}

/** Thumbnail or icon for the content of a quoted message. */
export function QuoteThumbnail({ thumbnail: { kind, url = '' }, width, height }: Props) {
  // Only the height is set inline, so the given width doesn't apply to icons.
  const renderIcon = (name: SvgName) => (
    <img className={styles.icon} src={svgUrl(name)} alt="" style={{ height: scaledLength(height) }} />
  )
  if (kind === 'slides') return renderIcon('icon_slides')
  if (kind === 'report') return renderIcon('groupChat_icon_report')
  if (kind === 'unknown') return renderIcon('reply_video_placeholder')
  if (kind === 'video') {
    // One element serves both loading and failure. At the 44 by 30 used by the quote card, the
    // thumbnail is limited to 176 by 120.
    const placeholder = renderIcon('reply_video_placeholder')
    return (
      <span className={styles.thumbnail}>
        <VideoThumbnailWidget
          url={url}
          {...{ width, height }}
          // For screens with several device pixels per CSS pixel.
          maxWidth={width * 4}
          maxHeight={height * 4}
          placeholder={placeholder}
          errorWidget={placeholder}
        />
        <img className={styles.play} src={svgUrl('ic_design_video')} alt="" />
      </span>
    )
  }
  // Only kinds that load as images get this far, and news differs just in its icon.
  const placeholder = renderIcon(
    kind === 'news' ? 'template_list_image_placeholder' : 'reply_image_placeholder',
  )
  return (
    <span className={styles.thumbnail}>
      <NetworkImage url={url} {...{ width, height }} placeholder={placeholder} errorView={placeholder} />
    </span>
  )
}
