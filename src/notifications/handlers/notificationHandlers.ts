import { BaseNotificationHandler } from './BaseNotificationHandler'
import { GroupChatNotificationHandler } from './GroupChatNotificationHandler'
import { GroupChatZorviNotificationHandler } from './GroupChatZorviNotificationHandler'
import { InvitationNotificationHandler } from './InvitationNotificationHandler'
import { ListNotificationHandler } from './ListNotificationHandler'

const groupChat = new GroupChatNotificationHandler()

/** By the `type` of the message; others are not for this version of the app. */
export const notificationHandlers = new Map<string | undefined, BaseNotificationHandler>([
  ['tazuri', groupChat],
  ['tazuri_zorvi', new GroupChatZorviNotificationHandler((id) => groupChat.open(id))],
  ['news', new BaseNotificationHandler()],
  ['invitation_reward', new InvitationNotificationHandler()],
  ['new_invitation_code', new InvitationNotificationHandler()],
  ['list', new ListNotificationHandler()],
])
