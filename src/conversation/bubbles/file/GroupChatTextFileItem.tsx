/*
 * Stacks a message's photos, other files and text, in this order, inside one reactions wrapper.
 * Photos open in the conversation's media viewer, while file cards handle their own taps. Parts
 * with nothing to show are left out.
 */
import { observer } from 'mobx-react-lite'
import type { GroupChatAttachmentsModel } from '../../../model/message/GroupChatAttachmentsModel'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from '../frame/BubbleProps'
import { openInMediaViewer } from '../openInMediaViewer'
import { WithReactions } from '../reactions/WithReactions'
import { TextBubble } from '../text/TextBubble'
import { FileCard } from './FileCard'
import styles from './GroupChatTextFileItem.module.css'
import { PhotoThumbnail } from './PhotoThumbnail'

/** Photos and files, with or without a text. */
export const GroupChatTextFileItem = observer(function GroupChatTextFileItem({ message }: BubbleProps) {
  const conversation = useConversation()
  const { body } = message
  // The hook above runs even when nothing is shown, as React requires.
  if (body.kind !== 'files') return null
  const { images, otherFiles } = body
  // A photo without a URL ignores the tap.
  const open = ({ attachment_url: url }: GroupChatAttachmentsModel) =>
    url && openInMediaViewer(conversation, url)
  // The text bubble comes last in the stack, so `isOnBubble` is true exactly when the wrapper's
  // content ends with it.
  return (
    <WithReactions message={message} className={styles.files} isOnBubble={message.content !== ''}>
      {images.length > 0 && (
        <div className={styles.photos}>
          {images.map((photo, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: one photo may be sent twice
            <PhotoThumbnail key={index} photo={photo} onTap={() => open(photo)} />
          ))}
        </div>
      )}
      {otherFiles.map((file, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: one file may be sent twice
        <FileCard key={index} file={file} />
      ))}
      {message.content && <TextBubble message={message} />}
    </WithReactions>
  )
})
