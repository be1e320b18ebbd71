import { locator } from '../../../core/ServiceLocator'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { messageSummary, summaryNeedsSender } from '../../../model/message/messageSummary'
import { parseMessage } from '../../../model/message/parseMessage'
import type { ImMessage } from '../../../platform/im/ImClient'
import { ContactPersonDatabaseController } from '../../../user/ContactPersonDatabaseController'

/** Separate fields, because one may be right-to-left text and the other left-to-right. */
interface MessagePreview {
  /** For example "Ann:". Empty if the message has no sender, or doesn't show it. */
  sender: string
  text: string
}

/** A chat's last message in one line. Empty for messages without a preview. */
export function lastedContent(message: ImMessage | undefined): MessagePreview {
  const model = message && parseMessage(message)
  const text = model ? messageSummary(model) : ''
  if (!model || !text) return { sender: '', text }
  return { sender: summaryNeedsSender(model) ? senderLabel(model) : '', text }
}

function senderLabel({
  sender_npc,
  sender_user: { id, usernick, username } = {},
}: GroupChatMessageModel): string {
  const remarkName = locator.maybeFind(ContactPersonDatabaseController)?.remarkNameOf(id)
  const name = sender_npc ? sender_npc.name : remarkName || usernick || username
  return name && name !== 'null' ? `${name}:` : ''
}
