/*
 * Shows a template message as a media card inside its reactions, with a remix button below. One
 * callback serves both this button and the viewer that opens from the card, so either route hands
 * the same message payload to the conversation's composer.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { useConversation } from '../Conversation'
import type { BubbleProps } from './frame/BubbleProps'
import styles from './GroupChatZorviTemplateItem.module.css'
import { getAspectRatio, MediaCard } from './MediaCard'
import { openInMediaViewer } from './openInMediaViewer'
import { WithReactions } from './reactions/WithReactions'
import { remix } from './remix'

/** The result of a template, or a shared template, with a button to use it with your own photos. */
export const GroupChatZorviTemplateItem = observer(function GroupChatZorviTemplateItem({
  message,
}: BubbleProps) {
  const conversation = useConversation()
  const { body } = message
  // Narrows the union, so that the name and media read below exist. The hook stays above this
  // return, because React needs the same hooks in the same order on each render.
  if (body.kind !== 'template') return null
  const { imageUrl, videoUrl, uri, size } = body.media
  const startRemix = () => remix(conversation.composer, message.payload)
  return (
    <>
      <WithReactions message={message}>
        <MediaCard
          imageUrl={imageUrl}
          videoUrl={videoUrl}
          aspectRatio={getAspectRatio(size)}
          title={body.name}
          onTap={() => openInMediaViewer(conversation, uri, { showRemix: true, onRemix: startRemix })}
        />
      </WithReactions>
      <TapHigh className={styles.remix} onTap={startRemix}>
        <SvgIcon name="ic_group_template_bulibuli" size={24} />
        {S.current.remix}
      </TapHigh>
    </>
  )
})
