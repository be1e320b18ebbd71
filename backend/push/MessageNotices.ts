import { isSaidInCall } from '../../src/model/call/isSaidInCall'
import { GroupType } from '../../src/model/group/GroupExtension'
import type { WireMessage } from '../../src/platform/im/protocol'
import type { PushMessage } from '../../src/platform/notifications/PushMessage'
import type { GroupMessages } from '../groups/GroupMessages'
import type { Group, Groups } from '../groups/Groups'
import type { MessagePayload, Person } from '../groups/MessagePayload'
import type { Relationships } from '../groups/Relationships'
import { accountId, imUserId } from '../messaging/credentials'
import type { Messaging } from '../messaging/Messaging'
import type { Push } from './Push'
import { phraseIn } from './phraseIn'
import { pictureIn, pushText } from './pushText'

const appIcon = '/icons/icon-192.png'

/** Tells the members of a group of what was said there, but for those who have muted it, or have heard it in its call. */
export class MessageNotices {
  /** The calls take care of it. */
  isInCall: (group: Group, userId: string) => boolean = () => false

  constructor(
    private readonly push: Push,
    private readonly groups: Groups,
    private readonly groupMessages: GroupMessages,
    private readonly messaging: Messaging,
    private readonly relationships: Relationships,
  ) {
    messaging.onMessage((message) => {
      // Of an answer that is still being written, whoever writes it tells at its end.
      if (groupMessages.read(message).streaming_type !== 0) this.tellOf(message)
    })
  }

  tellOf(message: WireMessage): void {
    const payload = this.groupMessages.read(message)
    this.tell(message, (group, language, userId) => {
      if (isSaidInCall(payload) && this.isInCall(group, userId)) return undefined
      const text = pushText(payload, language)
      const sender = this.nameFor(userId, payload.sender_user)
      return text ? noticeOf(message.id, group, payload, sender, text) : undefined
    })
  }

  /** A phone whose app is closed would go on showing what was taken back. */
  takeBack(message: WireMessage): void {
    for (const later of this.messaging.messagesAfter(message))
      if (pushText(this.groupMessages.read(later), 'en')) return
    this.tell(message, (group, language, userId) => {
      if (!this.messaging.isOutOfReach(imUserId(userId), message)) return undefined
      const sender = this.groupMessages.person(group, accountId(message.from))
      const body = phraseIn(language, 'usernameRecalledAMessage', this.nameFor(userId, sender))
      return {
        messageId: message.id,
        data: { ...placeOf(group), avatar: photoOf(sender.avatar_url) },
        notification: { title: group.name, body },
      }
    })
  }

  /** As the app shows it to this person: their own name for the sender comes first. */
  private nameFor(userId: string, sender: Partial<Person> = {}): string {
    const { id = '', usernick, username } = sender
    return this.relationships.remark(userId, id) ?? usernick ?? username ?? ''
  }

  private tell(
    { groupId, from }: WireMessage,
    notice: (group: Group, language: string, userId: string) => PushMessage | undefined,
  ): void {
    const group = this.groups.byIm(groupId)
    if (!group) return
    for (const { userId, isMuted } of this.groups.people(group)) {
      const language = this.push.languageOf(userId)
      if (isMuted || userId === accountId(from) || language === undefined) continue
      const message = notice(group, language, userId)
      if (message) void this.push.send(userId, message)
    }
  }
}

function noticeOf(
  messageId: string,
  group: Group,
  payload: MessagePayload,
  sender: string,
  text: string,
): PushMessage {
  const { sender_npc: character, sender_user: user } = payload
  const { name, avatar = '' } = (character as { name: string; avatar?: string } | undefined) ?? {
    name: sender,
    avatar: user?.avatar_url,
  }
  const picture = pictureIn(payload)
  const isAlone = group.type === GroupType.assistant
  return {
    messageId,
    data: {
      ...placeOf(group),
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

const placeOf = (group: Group) => ({ type: 'tazuri', bundle: JSON.stringify({ groupId: group.imId }) })

/** Notifications show no drawings in SVG. */
function photoOf(avatar: string): string {
  if (!avatar.endsWith('.svg')) return avatar || appIcon
  if (avatar.startsWith('/files/faces/')) return avatar.replace(/svg$/, 'jpg')
  return avatar.startsWith('/files/ready/') ? avatar.replace(/svg$/, 'png') : appIcon
}
