import type { ImMessage } from '../platform/im/ImClient'

/** A group as the list last showed it, for the time before the messaging client can be asked. */
export interface IsarGroupChat {
  groupAgoraId: string
  groupName: string
  lastMessage?: ImMessage
  unreadCount: number
  /** Addresses of pictures. */
  avatars: string[]
  /** See `readGroupExtension`. */
  extension?: string
  isPinned: boolean
}
