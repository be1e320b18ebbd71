/*
 * Builds one table from message type to handler, so that callers can look up the handler for a
 * push message by its `type`.
 */
import { BaseNotificationHandler } from './BaseNotificationHandler'
import { GroupChatNotificationHandler } from './GroupChatNotificationHandler'
import { GroupChatZorviNotificationHandler } from './GroupChatZorviNotificationHandler'
import { InvitationNotificationHandler } from './InvitationNotificationHandler'
import { ListNotificationHandler } from './ListNotificationHandler'

/**
 * Shared by two entries: the assistant's handler finds out the group id, then opens the group
 * through this same instance.
 */
const groupChatHandler = new GroupChatNotificationHandler()

/** Handlers by the message's `type`. Other types are for newer versions of the app. */
export const notificationHandlers = new Map<string | undefined, BaseNotificationHandler>([
  ['tazuri', groupChatHandler],
  ['tazuri_zorvi', new GroupChatZorviNotificationHandler((id) => groupChatHandler.openGroup(id))],
  ['news', new BaseNotificationHandler()],
  ['invitation_reward', new InvitationNotificationHandler()],
  ['new_invitation_code', new InvitationNotificationHandler()],
  ['list', new ListNotificationHandler()],
])
