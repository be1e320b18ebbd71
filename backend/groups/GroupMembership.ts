import { GroupType } from '../../src/model/group/GroupExtension'
import type { Account } from '../accounts/Accounts'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { groupRoles } from '../settings/groupRoles'
import { type Group, isMember, roleIn } from './Groups'

/** How somebody came in by themselves, as the notice words it. */
export type JoinMethod = 'share_code' | 'qr_code' | 'official_group'

/** Who comes into a group and who goes, with the notices that tell the others, and the rights to it. */
export class GroupMembership {
  constructor(private readonly backend: Backend) {}

  /** The group, for one of its members. */
  requireGroup(person: Account, group: Group | undefined): Group {
    if (!group || !isMember(group, person.id)) throw new Refusal(404, 'You are not a member of this group.')
    return group
  }

  /** The same for somebody who may change it: not for those who only take part. */
  requireEditableGroup(person: Account, found: Group | undefined): Group {
    const group = this.requireGroup(person, found)
    if (roleIn(group, person.id) === 'viewer') {
      throw new Refusal(403, 'Only the group’s owner and editors can do that.')
    }
    return group
  }

  invite(group: Group, inviter: Account, invited: { account: Account; roleId?: string | undefined }[]): void {
    const newcomers = invited.filter(({ account }) => !isMember(group, account.id))
    if (newcomers.length === 0) return
    if (group.type === GroupType.assistant)
      throw new Refusal(403, 'You can’t add people to your chat with the assistant.')
    this.checkCapacity(group, newcomers.length)
    // Nobody is made an owner by an invitation.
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

  /** Refuses those who were sent away, until somebody invites them again. */
  checkCanJoin(group: Group, person: Account): void {
    if (isMember(group, person.id)) return
    if (group.former?.[person.id] === 'removed') {
      throw new Refusal(403, 'You were removed from this group. Ask someone in it to invite you back.')
    }
    this.checkCapacity(group, 1)
  }

  /** Whoever has a code may come in. Coming twice is no fault. */
  join(group: Group, person: Account, way: JoinMethod): void {
    if (isMember(group, person.id)) return
    this.checkCanJoin(group, person)
    const role = group.former?.[person.id] === 'viewer' ? groupRoles.viewer : groupRoles.editor
    this.backend.groups.addMembers(group.id, [person.id], person.id, () => role.role_id)
    this.updateDefaultName(group.id)
    const { id, username, avatarUrl } = person
    const jointype = group.type === GroupType.game ? 'game' : way
    const variables = { dto_user_id: id, username, user_avatar_url: avatarUrl, jointype }
    const more = { notification_type: 'add_members_self' }
    this.backend.groupMessages.postNotice(group, 'add_members_self', variables, more)
  }

  leave(before: Group, userId: string, isSentAway = false): void {
    const { groups, groupMessages } = this.backend
    const { id } = before
    const { username: name, avatar_url: user_avatar_url } = groupMessages.userIn(before, userId)
    const heir = groups.removeMember(id, userId, isSentAway)
    this.updateDefaultName(id)
    const group = groups.byId(id)
    if (group?.type === GroupType.game) {
      const variables = { dto_user_id: userId, username: name, user_avatar_url }
      const more = { notification_type: 'quit_group', content: `${name} left the game` }
      groupMessages.postNotice(group, 'quit_game_group', variables, more)
    }
    if (!group || !heir) return
    const { username } = groupMessages.userIn(group, heir.userId)
    const variables = { dto_user_id: heir.userId, user_name: username }
    groupMessages.postNotice(group, 'transfer_group_owner', variables)
  }

  private checkCapacity(group: Group, count: number): void {
    if (!this.backend.groups.hasRoomFor(group, count)) {
      throw new Refusal(409, 'This group is full. Ask someone in it to start a new one.')
    }
  }

  /** Does nothing where somebody has given the group a name. */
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
