import { GroupChatMessageContentType } from '../chat/model/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../chat/model/GroupChatMessageModel'
import { GroupChatMessageType } from '../chat/model/GroupChatMessageType'
import { hasNoticeText } from '../chat/model/noticeText'
import { locator } from '../core/ServiceLocator'
import { S } from '../l10n/S'
import { AgoraLogic } from './AgoraLogic'

const types: unknown[] = Object.values(GroupChatMessageType)
const contentTypes: unknown[] = Object.values(GroupChatMessageContentType)

/** Notices that are understood without having a text. */
const wordless = [
  'quit_game_group',
  'game_aigc_generated',
  'game_aigc_generated_start',
  'set_profile',
  'invite_message',
  'quit_group',
  'game_aigc_insufficient_credits',
]

export const AgoraAboutUtils = {
  /** How many members the group has; 0 when that can't be found out. */
  async getGroupCount(imGroupId: string): Promise<number> {
    const { client } = locator.find(AgoraLogic)
    try {
      return (await client.group(imGroupId))?.memberCount || (await client.fetchGroup(imGroupId)).memberCount
    } catch {
      return 0
    }
  },

  /** Deletes the message on this phone only. */
  async removeLocalMessageWithId(messageId: string, imGroupId: string): Promise<void> {
    await locator
      .find(AgoraLogic)
      .client.deleteMessage(imGroupId, messageId)
      .catch(() => {})
  },

  /** What to show in place of a message that only a newer version of the app understands; else empty. */
  unSupportMessage({ message_type, content_type, translation }: GroupChatMessageModel): string {
    const isKnown = types.includes(message_type) && contentTypes.includes(content_type)
    const { key = '' } = translation ?? {}
    const isNewNotice =
      message_type === GroupChatMessageType.system &&
      translation !== undefined &&
      !hasNoticeText(key) &&
      !wordless.includes(key)
    return isKnown && !isNewNotice ? '' : S.current.thisMessageRequiresTheLatestVersion
  },
}
