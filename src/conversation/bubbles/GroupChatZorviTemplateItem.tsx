import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { useConversation } from '../Conversation'
import type { BodyProps } from './frame/BodyProps'
import styles from './GroupChatZorviTemplateItem.module.css'
import { MediaCard, ratioOf } from './MediaCard'
import { openMedia } from './openMedia'
import { WithReactions } from './reactions/WithReactions'
import { remix } from './remix'

/** What a template has made, or a template that somebody shares; and the way to one of your own. */
export const GroupChatZorviTemplateItem = observer(function GroupChatZorviTemplateItem({
  message,
}: BodyProps) {
  const conversation = useConversation()
  const { body } = message
  if (body.kind !== 'template') return null
  const { image, film, uri, size } = body.media
  const startRemix = () => remix(conversation.composer, message.payload)
  return (
    <>
      <WithReactions message={message}>
        <MediaCard
          image={image}
          film={film}
          ratio={ratioOf(size)}
          title={body.name}
          onTap={() => openMedia(conversation, uri, { showRemix: true, onRemix: startRemix })}
        />
      </WithReactions>
      <TapHigh className={styles.remix} onTap={startRemix}>
        <PictureIcon name="ic_group_template_bulibuli" size={24} />
        {S.current.remix}
      </TapHigh>
    </>
  )
})
