/*
 * Chooses the card for a shared message by the kind of its body and puts it inside the wrapper for
 * reactions. A body of another kind leaves that wrapper without a card.
 */
import { observer } from 'mobx-react-lite'
import { DocumentCard } from '../document/DocumentCard'
import type { BodyProps } from '../frame/BodyProps'
import { WithReactions } from '../reactions/WithReactions'
import { NewsCard } from './NewsCard'

/** News, a report or slides that somebody shares. */
export const GroupChatShareItem = observer(function GroupChatShareItem({ message }: BodyProps) {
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
