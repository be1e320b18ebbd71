/*
 * Chooses how a quoted message looks in one line: a small picture, film or icon, a text, or both.
 * A finished template is handled first, then the content type decides. Files go through
 * `selfFilePreview`, which tells what the file is, and shared things through `shared`. Both end in
 * the same few small components at the bottom, which fix the thumbnail size and the drawings shown
 * in place of a picture.
 */
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { formatParentContent } from '../../../model/message/formatParentContent'
import { GroupAssistantActionType } from '../../../model/message/GroupAssistantActionType'
import { GroupChatMessageContentType } from '../../../model/message/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { inPlainWords } from '../../../model/message/inPlainWords'
import { VideoThumbnailWidget } from '../../../ui/media/video/VideoThumbnailWidget'
import type { PictureName } from '../../../ui/pictures/PictureName'
import { picture } from '../../../ui/pictures/picture'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import { PictureIcon } from '../../../ui/widgets/PictureIcon'
import styles from './QuotePreview.module.css'
import { selfFilePreview } from './selfFilePreview'

/** The quoted message in one line. */
export const QuotePreview = observer(function QuotePreview({ message }: { message: GroupChatMessageModel }) {
  const { payload, content_type: kind, content } = message
  // Comes before the switch, so a finished template looks the same whatever its content type is.
  if (message.assistant_action_type === GroupAssistantActionType.templateEnd) {
    const { generated_images: images, generated_videos: videos } = payload?.output_params ?? {}
    // The first film wins over the pictures, even when it has no result yet. Its frame may be made
    // ten times as large as shown: 410 by 240 for 41 by 24.
    const film = videos?.[0]
    return (
      <>
        {film ? (
          <Film url={film.result?.uri} maxSize={10} />
        ) : (
          <Photo url={images?.[0]?.result?.thumbnail_uri} />
        )}
        <Text>{payload?.template_dict?.name}</Text>
      </>
    )
  }
  // Further attachments don't appear in the preview.
  const url = message.attachments?.[0]?.attachment_url
  switch (kind) {
    case GroupChatMessageContentType.file:
      return <FilePreview message={message} />
    case GroupChatMessageContentType.textAndFile:
    case GroupChatMessageContentType.richText:
      return (
        <>
          {url && <Photo url={url} />}
          <Text isQuiet>{inPlainWords(formatParentContent(content), message)}</Text>
        </>
      )
    case GroupChatMessageContentType.shareNews:
    case GroupChatMessageContentType.shareReport:
    case GroupChatMessageContentType.shareSlides:
    case GroupChatMessageContentType.shareTemplate:
      // With any other status the picture stands alone, without the text. This goes for templates
      // too, which `shared` would leave out.
      if (message.productStatus !== 'none') return <Photo url={url} />
      return shared(kind, url, content)
    // Types not named above show their words at full strength, without a picture, even if
    // something is attached.
    default:
      return <Text>{inPlainWords(formatParentContent(content), message)}</Text>
  }
})

function FilePreview({ message }: { message: GroupChatMessageModel }) {
  const { type, url } = selfFilePreview(message)
  const title = message.payload?.title
  // `||` rather than `??`, so that an empty title also gives way to the general word for a report
  // or slides. An unknown file shows just the drawing, even when it has a title.
  switch (type) {
    case 'report':
      return <Tag icon="groupChat_icon_report">{title || '报告'}</Tag>
    case 'ppt':
      return <Tag icon="icon_slides">{title || 'PPT'}</Tag>
    case 'unknown':
      return <Drawing name="reply_video_placeholder" />
    case 'image':
      return (
        <>
          <Photo url={url} />
          <Text isQuiet>{title}</Text>
        </>
      )
    case 'video':
      return (
        <>
          <Film url={url} />
          <Text>{title}</Text>
        </>
      )
  }
}

/**
 * A plain function rather than a component: it runs as part of the preview's own rendering.
 */
function shared(kind: number, url: string | undefined, content: string): ReactNode {
  if (kind === GroupChatMessageContentType.shareTemplate) return null
  // Reports and slides have a fixed icon and ignore `url`. For news, a missing address gives the
  // list placeholder at once, while an address that fails to load gives `news_error_1`.
  const icon =
    kind === GroupChatMessageContentType.shareReport ? (
      <PictureIcon name="groupChat_icon_report" size={24} />
    ) : kind === GroupChatMessageContentType.shareSlides ? (
      <PictureIcon name="icon_slides" size={24} />
    ) : url === undefined ? (
      <Drawing name="template_list_image_placeholder" />
    ) : (
      <Photo url={url} errorDrawing="news_error_1" />
    )
  return (
    <>
      {icon}
      <Text>{content}</Text>
    </>
  )
}

/**
 * The style keeps the text short on screen; the cut at 300 keeps a very long message from being
 * put into the page whole. A missing title becomes an empty span.
 */
const Text = ({ isQuiet, children = '' }: { isQuiet?: boolean; children?: string | undefined }) => (
  <span className={`${styles.text} ${isQuiet ? styles.quiet : ''}`}>{children.slice(0, 300)}</span>
)

const Tag = ({ icon, children }: { icon: PictureName; children: string }) => (
  <>
    <PictureIcon name={icon} size={24} />
    <Text isQuiet>{children}</Text>
  </>
)

const Drawing = ({ name }: { name: PictureName }) => (
  <img className={styles.thumbnail} src={picture(name)} alt="" />
)

/**
 * `url` must be passed even when it is undefined, so a caller can't forget it; `Photo` then hands
 * on an empty address.
 */
interface PhotoProps {
  url: string | undefined
  errorDrawing?: PictureName
}

/**
 * The address is also the key: another one mounts a new image, so nothing of the previous
 * picture's loading or failure carries over.
 */
const Photo = ({ url = '', errorDrawing = 'reply_image_placeholder' }: PhotoProps) => (
  <NetworkImage
    key={url}
    url={url}
    width={41}
    height={24}
    radius={4}
    placeholder={<Drawing name="reply_image_placeholder" />}
    errorView={<Drawing name={errorDrawing} />}
  />
)

/** `maxSize` times the shown size is how large the picture is made. */
const Film = ({ url = '', maxSize = 3 }: { url: string | undefined; maxSize?: number }) => (
  <span className={`${styles.thumbnail} ${styles.film}`}>
    <VideoThumbnailWidget
      url={url}
      width={41}
      height={24}
      maxWidth={41 * maxSize}
      maxHeight={24 * maxSize}
      placeholder={<Drawing name="reply_video_placeholder" />}
      errorWidget={<Drawing name="reply_video_placeholder" />}
    />
    <PictureIcon name="ic_design_video" size={12} />
  </span>
)
