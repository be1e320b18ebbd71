import type { PersonaTraits } from '../../model/group/ZorviPersonaModel'
import type { ImMessage } from '../../platform/im/ImClient'
import { picture } from '../../ui/pictures/picture'
import type { AgoraLogic } from '../AgoraLogic'
import type { IsarGroupChat } from '../IsarGroupChat'
import { GroupType, readGroupExtension } from '../readGroupExtension'
import type { ListedConversation } from '../store/GroupStore'

/** All that a row of the list shows of a conversation. */
export interface Chat {
  name: string
  /** Addresses of pictures; the first four show. */
  avatars: readonly string[]
  lastMessage: ImMessage | undefined
  unreadCount: number
  isMentioned: boolean
  isPinned: boolean
  isMuted: boolean
  /** One of `GroupType`. */
  type: number
  /** The assistant speaks as a woman, in a group where it plays a persona. */
  isFemale: boolean
  /** Of a game. */
  players: readonly Record<string, unknown>[]
  /** Nobody is there but the user and the assistant. */
  isZorvi: boolean
  /** The assistant's character there, as far as it is known. */
  traits?: PersonaTraits | undefined
}

/** Read in a view: it is drawn anew when something of this conversation changes. */
export function liveChat(agora: AgoraLogic, { id, name = '', avatar, isPinned }: ListedConversation): Chat {
  return {
    name: agora.groupNameMap.get(id) || name,
    avatars: agora.groupAvatarMap.get(id) ?? (avatar ? [avatar] : []),
    lastMessage: agora.lastMessageMap.get(id),
    unreadCount: agora.unreadCountMap.get(id) ?? 0,
    isMentioned: agora.mentionMeMap.get(id) ?? false,
    isPinned,
    isMuted: agora.silenceMap.has(id),
    type: agora.groupTypeMap.get(id) ?? GroupType.ordinary,
    isFemale: agora.personaInfoMap.get(id)?.sex === 'Female',
    players: agora.gameMembersInfoMap.get(id) ?? [],
    isZorvi: id === agora.zorviGroupId,
    traits: id === agora.zorviGroupId ? agora.zorviPersonaModel?.dataKey : undefined,
  }
}

/** A group as it was at the end of the last run. */
export function keptChat({ groupName, extension = '', lastMessage, ...group }: IsarGroupChat): Chat {
  const { group_type: type, game_members_info: players } = readGroupExtension(extension)
  return {
    ...group,
    name: groupName,
    lastMessage,
    isMentioned: false,
    isMuted: false,
    type: typeof type === 'number' ? type : GroupType.ordinary,
    isFemale: false,
    isZorvi: false,
    players: Array.isArray(players) ? players : [],
  }
}

/** The assistant's own chat, of which nothing has reached this phone. */
export const newZorviChat: Chat = {
  name: 'Zorvi',
  avatars: [picture('ic_group_zovri_avatar')],
  lastMessage: undefined,
  unreadCount: 0,
  isMentioned: false,
  isPinned: false,
  isMuted: false,
  type: GroupType.assistant,
  isFemale: false,
  players: [],
  isZorvi: true,
}
