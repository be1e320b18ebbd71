import type { ImGroupId } from '../model/group/ids'
import type { ImMessage } from '../platform/im/ImClient'

/** What is kept of a group for the next start, until the messaging client can be asked. */
export interface IsarGroupChat {
  groupAgoraId: ImGroupId
  groupName: string
  lastMessage?: ImMessage
  unreadCount: number
  /** Addresses of pictures. */
  avatars: readonly string[]
  /** See `readGroupExtension`. */
  extension?: string
  isPinned: boolean
}
