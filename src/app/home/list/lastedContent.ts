import { locator } from '../../../core/ServiceLocator'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { readMessage } from '../../../model/message/readMessage'
import { isSpoken, summaryOf } from '../../../model/message/summary'
import type { ImMessage } from '../../../platform/im/ImClient'
import { ContactPersonDatabaseController } from '../../../user/ContactPersonDatabaseController'

/** Apart, for each may run in a direction of its own. */
interface LastLine {
  /** As "Ann:"; empty for what nobody has said. */
  sender: string
  text: string
}

/** A conversation's last message in one line; empty for one that says nothing in a list. */
export function lastedContent(message: ImMessage | undefined): LastLine {
  const model = message && readMessage(message)
  const text = model ? summaryOf(model) : ''
  return { sender: model && text && isSpoken(model) ? senderOf(model) : '', text }
}

function senderOf({
  sender_npc,
  sender_user: { id, usernick, username } = {},
}: GroupChatMessageModel): string {
  const remarkName = locator.maybeFind(ContactPersonDatabaseController)?.remarkNameOf(id)
  const name = sender_npc ? sender_npc.name : remarkName || usernick || username
  return name && name !== 'null' ? `${name}:` : ''
}
