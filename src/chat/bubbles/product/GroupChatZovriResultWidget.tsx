/*
 * Reads the product from the message's raw content and shows it as a media card or a document
 * card. The outer component adds the reactions and, unless the message is a retweet, a row that
 * answers to being held. The inner `Card` picks the kind of card and what a tap opens: the media
 * viewer, the slides page or the report page.
 */
import { observer } from 'mobx-react-lite'
import { locator } from '../../../core/ServiceLocator'
import { StorageService } from '../../../core/StorageService'
import { GroupChatMessageType } from '../../../model/message/GroupChatMessageType'
import { productIn } from '../../../model/product/GroupCreateMessageModel'
import { SearchType } from '../../../model/product/SearchType'
import { openChatAiSlidesPptPage } from '../../../results/openChatAiSlidesPptPage'
import { openReportDetailPage } from '../../../results/openReportDetailPage'
import { useConversation } from '../../screen/Conversation'
import { DocumentCard } from '../document/DocumentCard'
import type { BodyProps } from '../frame/BodyProps'
import { openBubbleActions } from '../frame/bubbleActions'
import { useHeldBubble } from '../frame/useHeldBubble'
import { MediaCard, ratioOf } from '../media/MediaCard'
import { openMedia } from '../openMedia'
import { WithReactions } from '../reactions/WithReactions'
import styles from './GroupChatZovriResultWidget.module.css'

/** A report, slides or a design by the assistant. Forwarded, it stands in the bubble of whoever forwards it. */
export const GroupChatZovriResultWidget = observer(function GroupChatZovriResultWidget({
  message,
}: BodyProps) {
  const conversation = useConversation()
  // The hook has to run before the return for retweets, because React needs the same hooks in the
  // same order on each render. For a retweet its handlers are not attached to anything.
  const hold = useHeldBubble((card) => void openBubbleActions(card, message, conversation))
  const card = (
    <WithReactions message={message}>
      <Card message={message} />
    </WithReactions>
  )
  if (message.message_type === GroupChatMessageType.retweet) return card
  return (
    <div className={styles.row} {...hold}>
      {card}
    </div>
  )
})

const Card = observer(function Card({ message }: BodyProps) {
  const conversation = useConversation()
  const product = productIn(message.rawContent)
  // Without a readable product there is no card, though the wrapper around it is still rendered.
  if (!product) return null
  const { attachments, payload } = message
  const { mode, vtype, dimensions, link_url: link = '' } = product
  const title = product.title ?? payload?.title ?? ''
  // Either the `vtype` or the mode is enough. A design without a `vtype` is treated as a picture,
  // since only 'video' makes it a film. For a film the link is the film itself and the picture is
  // its first frame, or an empty address when there is none.
  if (vtype === 'image' || vtype === 'video' || mode === SearchType.aiDesign) {
    const isFilm = vtype === 'video'
    return (
      <MediaCard
        image={isFilm ? (dimensions?.first_frame ?? '') : link}
        film={isFilm ? link : undefined}
        ratio={ratioOf(dimensions)}
        title={title}
        onTap={() => openMedia(conversation, link)}
      />
    )
  }
  const isSlides = mode === SearchType.aiSlides
  // An empty cover counts as missing here, so the first attachment takes its place. Only when both
  // are empty does the card get the payload's pictures.
  const cover = product.cover || attachments?.[0]?.attachment_url
  const open = () => {
    // The page gets a copy of the product with the title and cover worked out above, so it starts
    // from the same values as the card. The stored prefix is read at the moment of the tap.
    const whole = { ...product, title, cover, link_url: withTestText(link) }
    if (isSlides) openChatAiSlidesPptPage(whole)
    else openReportDetailPage(whole)
  }
  return (
    <DocumentCard
      message={message}
      isSlides={isSlides}
      covers={cover ? [cover] : (payload?.imgs_url ?? []).map(({ url }) => url)}
      title={title}
      onTap={open}
    />
  )
})

/** The developer page may put another host in front of all links. */
const withTestText = (link: string) =>
  `${locator.find(StorageService).storage.get('debug_url_append_text') ?? ''}${link}`
