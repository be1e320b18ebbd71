import { observer } from 'mobx-react-lite'
import { VideoThumbnailWidget } from '../../../ui/media/video/VideoThumbnailWidget'
import type { PictureName } from '../../../ui/pictures/PictureName'
import { picture } from '../../../ui/pictures/picture'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { useConversation } from '../../screen/Conversation'
import type { BodyProps } from './BodyProps'
import styles from './QuoteCard.module.css'
import { quotePreview, type Thumbnail } from './quotePreview'

/** Under an answer, what it answers. A tap leads there. */
export const QuoteCard = observer(function QuoteCard({ message }: BodyProps) {
  const { controller } = useConversation()
  const { parent } = message
  const { id } = parent ?? {}
  if (!parent?.sender_user || !id) return null
  const preview = quotePreview(parent)
  return (
    <TapHigh className={styles.card} onTap={() => void controller.reIndexMessage(id)}>
      {preview && <p className={styles.text}>{preview.text}</p>}
      {preview?.thumbnail && <Still of={preview.thumbnail} />}
    </TapHigh>
  )
})

function Still({ of: { kind, url = '' } }: { of: Thumbnail }) {
  if (kind === 'slides') return <Drawing name="icon_slides" />
  if (kind === 'report') return <Drawing name="groupChat_icon_report" />
  if (kind === 'unknown') return <Drawing name="reply_video_placeholder" />
  if (kind === 'video') {
    const standIn = <Drawing name="reply_video_placeholder" />
    return (
      <span className={styles.still}>
        <VideoThumbnailWidget
          url={url}
          width={44}
          height={30}
          quality={75}
          placeholder={standIn}
          errorWidget={standIn}
        />
        <img className={styles.play} src={picture('ic_design_video')} alt="" />
      </span>
    )
  }
  const name = kind === 'news' ? 'template_list_image_placeholder' : 'reply_image_placeholder'
  const standIn = <img src={picture(name)} alt="" />
  return (
    <span className={styles.still}>
      <NetworkImage url={url} width={44} height={30} placeholder={standIn} errorView={standIn} />
    </span>
  )
}

const Drawing = ({ name }: { name: PictureName }) => (
  <img className={styles.drawing} src={picture(name)} alt="" />
)
