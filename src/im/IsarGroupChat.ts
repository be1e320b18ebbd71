import type { ImGroupId } from '../model/group/ids'
import type { ImMessage } from '../platform/im/ImClient'

/** Cached group, shown at startup until the messaging client has loaded. */
export interface IsarGroupChat {
  groupAgoraId: ImGroupId
  groupName: string
  lastMessage?: ImMessage
  unreadCount: number
  /** Image URLs. */
  avatars: readonly string[]
  /** JSON for `parseGroupExtension`. */
  extension?: string
  isPinned: boolean
}
