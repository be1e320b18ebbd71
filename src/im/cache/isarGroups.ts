/*
 * Keeps the signed-in user's chats in a local database, so that a list of chats can be read from
 * there. A chat is split over two records: the group holds the name, avatar, extension and last
 * message, and the membership holds the user's own unread count and pin state. Writing takes a
 * chat apart into these two, and reading joins them again. The functions that touch the database
 * wait until it's open before their first query.
 */
import { currentUserId } from '../../core/currentUserId'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { DBManager } from '../../database/DBManager'
import { Group } from '../../database/Group'
import { GroupHelper } from '../../database/GroupHelper'
import { UsersGroup } from '../../database/UsersGroup'
import { UsersGroupHelper } from '../../database/UsersGroupHelper'
import type { GroupChat } from '../../model/group/GroupChat'
import type { ImMessage } from '../../platform/im/ImClient'
import { svgUrl } from '../../ui/pictures/svgUrl'
import type { IsarGroupChat } from '../IsarGroupChat'

/** Cached groups of the signed-in user, in no particular order. */
export async function getIsarData(): Promise<IsarGroupChat[]> {
  await openDatabase()
  const memberships = await UsersGroupHelper.getAllGroupsForUser(currentUserId())
  // A membership without a group record has nothing to display, so it's left out of the result.
  return memberships.flatMap(({ group, unreadCount, isPin }) =>
    group
      ? {
          groupAgoraId: group.groupAgoraId,
          groupName: group.groupName,
          lastMessage: parseStoredMessage(group.lastMessageContent),
          unreadCount,
          avatars: [group.groupAvatar ?? svgUrl('ic_default_group_avatar')],
          extension: group.extension,
          isPinned: isPin,
        }
      : [],
  )
}

export const toIsarGroupChat = (group: GroupChat): IsarGroupChat => ({
  groupAgoraId: group.imGroupId,
  groupName: group.name,
  lastMessage: group.lastMessage,
  unreadCount: group.unreadCount,
  avatars: group.avatars,
  extension: group.extensionJson,
  isPinned: group.isPinned,
})

/** Creates or updates the cached group and the user's membership. Other fields of their records stay as they are. */
export async function updateUserGroupIntoIsar(chat: IsarGroupChat): Promise<void> {
  const userId = currentUserId()
  // Without a signed-in user, the membership would be stored under an empty user id.
  if (userId === '') return
  await openDatabase()
  const { groupAgoraId, groupName, avatars, extension, lastMessage, unreadCount, isPinned } = chat
  const membership =
    (await UsersGroupHelper.getByUserIdAndGroupAgoraId(userId, groupAgoraId)) ?? new UsersGroup({ userId })
  // A new membership has no group yet, but the group may already be stored, for example for
  // another account. Looking it up by id keeps its other fields.
  const storedGroup =
    membership.group ?? (await locator.find(DBManager).collection(Group).get({ groupAgoraId }))
  // Only the first avatar is stored, so three avatars written come back as a list of one. If the
  // chat has no last message, the spread adds nothing and the stored message stays.
  const group = Object.assign(storedGroup ?? new Group({ groupAgoraId }), {
    groupName,
    groupAvatar: avatars[0],
    extension,
    ...(lastMessage && { lastMessageId: lastMessage.id, lastMessageContent: JSON.stringify(lastMessage) }),
  })
  // If this write fails, the error skips the membership, so no membership is saved that refers to
  // an unsaved group.
  await GroupHelper.upsertGroupWidthIndex(group)
  membership.group = group
  Object.assign(membership, { unreadCount, isPin: isPinned })
  await UsersGroupHelper.upsertUsersGroup(membership)
}

/** Deletes the user's membership, but not the group, because other accounts on this device may share it. */
export async function deleteIsarUsersGroup(groupAgoraId: string): Promise<void> {
  await openDatabase()
  await UsersGroupHelper.deleteByUserIdAndGroupAgoraId(currentUserId(), groupAgoraId)
}

const openDatabase = () => locator.put(DBManager, () => new DBManager()).initCompleter

/**
 * Unreadable text counts as no message. An exception here would make getIsarData fail for all
 * groups because of one.
 */
function parseStoredMessage(text: string | undefined): ImMessage | undefined {
  try {
    return text ? JSON.parse(text) : undefined
  } catch (error) {
    inAppLogUtil.logError(`The last message of a stored group can't be read: ${error}`)
    return undefined
  }
}
