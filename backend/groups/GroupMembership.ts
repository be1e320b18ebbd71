import { GroupType } from '../../src/model/group/GroupExtension'
import type { Account } from '../accounts/Accounts'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { groupRoles } from '../settings/groupRoles'
import { type Group, isMember, roleIn } from './Groups'

/** How a user joined on their own. The notice in the group mentions it. */
export type JoinMethod = 'share_code' | 'qr_code' | 'official_group'

/** Checks permissions, lets users join and leave groups, and posts the notices about that. */
export class GroupMembership {
  constructor(private readonly backend: Backend) {}

  /** Throws if the user isn't a member. */
  requireGroup(user: Account, group: Group | undefined): Group {
    if (!group || !isMember(group, user.id)) throw new HttpError(404, 'You are not a member of this group.')
    return group
  }

  /** Throws if the user isn't a member or is only a viewer. */
  requireEditableGroup(user: Account, requested: Group | undefined): Group {
    const group = this.requireGroup(user, requested)
    if (roleIn(group, user.id) === 'viewer') {
      throw new HttpError(403, 'Only the group’s owner and editors can do that.')
    }
    return group
  }

  addMembers(
    group: Group,
    inviter: Account,
    invitations: { account: Account; roleId?: string | undefined }[],
  ): void {
    const newcomers = invitations.filter(({ account }) => !isMember(group, account.id))
    if (newcomers.length === 0) return
    if (group.type === GroupType.assistant)
      throw new HttpError(403, 'You can’t add people to your chat with the assistant.')
    this.assertHasRoom(group, newcomers.length)
    // Invitations never make anybody an owner.
    const isViewer = (userId: string) =>
      newcomers.some(({ account, roleId }) => account.id === userId && roleId === groupRoles.viewer.role_id)
    this.backend.groups.addMembers(
      group.id,
      newcomers.map(({ account }) => account.id),
      inviter.id,
      (userId) => (isViewer(userId) ? groupRoles.viewer : groupRoles.editor).role_id,
    )
    this.updateDefaultName(group.id)
    const names = newcomers.map(({ account }) => account.username)
    const variables = { dto_user_id: inviter.id, user_name: inviter.username, user_names: names }
    this.backend.groupMessages.postNotice(group, 'add_members', variables)
  }

  /**
   * Throws if the group is full, or if the user was removed and hasn't been invited again. Users who were removed from a
   * group can't join its games either.
   */
  private assertCanJoin(group: Group, user: Account): void {
    const parent = this.backend.groups.byId(group.parentId ?? '')
    if ([group.former, parent?.former].some((former) => former?.[user.id] === 'removed')) {
      throw new HttpError(403, 'You were removed from this group. Ask someone in it to invite you back.')
    }
    this.assertHasRoom(group, 1)
  }

  /** Lets a user join without an invitation, for example with a code. Does nothing if they are already a member. */
  join(group: Group, user: Account, method: JoinMethod): void {
    if (isMember(group, user.id)) return
    this.assertCanJoin(group, user)
    const role = group.former?.[user.id] === 'viewer' ? groupRoles.viewer : groupRoles.editor
    this.backend.groups.addMembers(group.id, [user.id], user.id, () => role.role_id)
    this.updateDefaultName(group.id)
    const { id, username, avatarUrl } = user
    const jointype = group.type === GroupType.game ? 'game' : method
    const variables = { dto_user_id: id, username, user_avatar_url: avatarUrl, jointype }
    const extraFields = { notification_type: 'add_members_self' }
    this.backend.groupMessages.postNotice(group, 'add_members_self', variables, extraFields)
  }

  removeMember(groupBefore: Group, userId: string, { isKicked = false } = {}): void {
    const { groups, groupMessages } = this.backend
    const { id } = groupBefore
    const { username: name, avatar_url: user_avatar_url } = groupMessages.userIn(groupBefore, userId)
    const newOwner = groups.removeMember(id, userId, isKicked)
    this.updateDefaultName(id)
    const group = groups.byId(id)
    if (group?.type === GroupType.game) {
      const variables = { dto_user_id: userId, username: name, user_avatar_url }
      const extraFields = { notification_type: 'quit_group', content: `${name} left the game` }
      groupMessages.postNotice(group, 'quit_game_group', variables, extraFields)
    }
    if (!group || !newOwner) return
    const { username } = groupMessages.userIn(group, newOwner.userId)
    const variables = { dto_user_id: newOwner.userId, user_name: username }
    groupMessages.postNotice(group, 'transfer_group_owner', variables)
  }

  private assertHasRoom(group: Group, count: number): void {
    if (!this.backend.groups.hasRoomFor(group, count)) {
      throw new HttpError(409, 'This group is full. Ask someone in it to start a new one.')
    }
  }

  /** Names the group after its members, unless one of them has given it a name. */
  updateDefaultName(id: string): void {
    const { groups, accounts } = this.backend
    const group = groups.byId(id)
    if (!group?.isUnnamed) return
    const names = groups
      .membersWithoutAssistant(group)
      .flatMap(({ userId }) => accounts.byId(userId)?.username ?? [])
    const name = names.slice(0, 4).join(', ') + (names.length > 4 ? ' …' : '')
    if (name !== group.name) groups.update(id, { name })
  }
}
