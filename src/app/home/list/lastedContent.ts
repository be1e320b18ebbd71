import { locator } from '../../../core/ServiceLocator'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { messageSummary, showsSender } from '../../../model/message/messageSummary'
import { parseMessage } from '../../../model/message/parseMessage'
import type { ImMessage } from '../../../platform/im/ImClient'
import { ContactPersonDatabaseController } from '../../../user/ContactPersonDatabaseController'

/** Apart, for each may run in a direction of its own. */
interface MessagePreview {
  /** As "Ann:"; empty for what nobody has said. */
  sender: string
  text: string
}

/** A conversation's last message in one line; empty for one that says nothing in a list. */
export function lastedContent(message: ImMessage | undefined): MessagePreview {
  const model = message && parseMessage(message)
  const text = model ? messageSummary(model) : ''
  return { sender: model && text && showsSender(model) ? senderLabel(model) : '', text }
}

function senderLabel({
  sender_npc,
  sender_user: { id, usernick, username } = {},
}: GroupChatMessageModel): string {
  const remarkName = locator.maybeFind(ContactPersonDatabaseController)?.remarkNameOf(id)
  const name = sender_npc ? sender_npc.name : remarkName || usernick || username
  return name && name !== 'null' ? `${name}:` : ''
}
