/*
 * Picks the card by the kind of the message's body and wraps it in the reactions. For a body of
 * another kind, the wrapper is still rendered, but without a card.
 */
import { observer } from 'mobx-react-lite'
import { DocumentCard } from './DocumentCard'
import type { BubbleProps } from './frame/BubbleProps'
import { NewsCard } from './NewsCard'
import { WithReactions } from './reactions/WithReactions'

/** Shared news, or a shared report or slide deck. */
export const GroupChatShareItem = observer(function GroupChatShareItem({ message }: BubbleProps) {
  const { body } = message
  return (
    <WithReactions message={message}>
      {body.kind === 'news' && <NewsCard news={body} />}
      {(body.kind === 'report' || body.kind === 'slides') && (
        <DocumentCard message={message} document={body} />
      )}
    </WithReactions>
  )
})
