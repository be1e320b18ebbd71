import { GroupType } from '../../src/model/group/GroupExtension'
import type { WireMessage } from '../../src/platform/im/protocol'
import type { PushMessage } from '../../src/platform/notifications/PushMessage'
import type { GroupMessages } from '../groups/GroupMessages'
import type { Group, Groups } from '../groups/Groups'
import type { MessagePayload } from '../groups/MessagePayload'
import { accountId } from '../messaging/credentials'
import type { Messaging } from '../messaging/Messaging'
import type { Push } from './Push'
import { pictureIn, pushText } from './pushText'

const appIcon = '/icons/icon-192.png'

/** Tells the members of a group of what was said there, but for those who have muted it. */
export class MessageNotices {
  constructor(
    private readonly push: Push,
    private readonly groups: Groups,
    private readonly groupMessages: GroupMessages,
    messaging: Messaging,
  ) {
    messaging.onMessage((message) => {
      // Of an answer that is still being written, whoever writes it tells at its end.
      if (groupMessages.read(message).streaming_type !== 0) this.tellOf(message)
    })
  }

  tellOf(message: WireMessage): void {
    const group = this.groups.byIm(message.groupId)
    if (!group) return
    const payload = this.groupMessages.read(message)
    for (const { userId, isMuted } of this.groups.people(group)) {
      const language = this.push.languageOf(userId)
      if (isMuted || userId === accountId(message.from) || language === undefined) continue
      const text = pushText(payload, language)
      if (text) void this.push.send(userId, noticeOf(message.id, group, payload, text))
    }
  }
}

function noticeOf(messageId: string, group: Group, payload: MessagePayload, text: string): PushMessage {
  const { sender_npc: character, sender_user: user } = payload
  const { name, avatar = '' } = (character as { name: string; avatar?: string } | undefined) ?? {
    name: user?.usernick ?? user?.username ?? '',
    avatar: user?.avatar_url,
  }
  const picture = pictureIn(payload)
  const isAlone = group.type === GroupType.assistant
  return {
    messageId,
    data: {
      type: 'tazuri',
      bundle: JSON.stringify({ groupId: group.imId }),
      ...(group.type !== undefined && { group_type: String(group.type) }),
      sender_name: name,
      avatar: photoOf(avatar),
      ...(picture && { image: picture }),
    },
    notification: {
      title: group.name,
      // A game shows who speaks by itself.
      body: isAlone || group.type === GroupType.game ? text : `${name}: ${text}`,
    },
  }
}

/** Notifications show no drawings in SVG. */
function photoOf(avatar: string): string {
  if (!avatar.endsWith('.svg')) return avatar || appIcon
  if (avatar.startsWith('/files/faces/')) return avatar.replace(/svg$/, 'jpg')
  return avatar.startsWith('/files/ready/') ? avatar.replace(/svg$/, 'png') : appIcon
}
