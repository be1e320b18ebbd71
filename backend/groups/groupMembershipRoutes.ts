/*
 * Registers the endpoints for creating a group, inviting and removing people, leaving, and looking
 * up or joining a group by code, and exports the name check that the settings routes use as well.
 * Requests with a group id go through GroupMembership, which checks the caller, while requests
 * with a code go through requireGroupByCode. Handlers finish their own checks before they change
 * membership, so an HttpError thrown by one of those checks leaves the group as it was. Both ways
 * of joining by code end in the same helper and differ only in the method they pass on.
 */
import { truncateGraphemes } from '../../src/core/format/truncateGraphemes'
import { GroupType } from '../../src/model/group/GroupExtension'
import {
  addGroupMembers,
  createGroup,
  getGroupInfoByShareCode,
  joinFanGroup,
  joinGroupByShareCode,
  quitGroup,
  removeGroupMembers,
} from '../../src/model/group/memberEndpoints'
import type { Account } from '../accounts/Accounts'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { serve } from '../serve'
import { validateName } from '../validateName'
import { findAccountByHandle } from './accountHandle'
import { GroupMembership, type JoinMethod } from './GroupMembership'
import { type Group, isMember, roleIn } from './Groups'

/** Creating, joining and leaving groups. */
export function groupMembershipRoutes(backend: Backend): void {
  const { accounts, groups, groupMessages } = backend
  const membership = new GroupMembership(backend)
  // A group without a chosen name is called after its members, so a changed username has to reach
  // every group that the user belongs to.
  accounts.onProfileChange((userId) => {
    for (const { id } of groups.ofUser(userId)) membership.updateDefaultName(id)
  })

  const requireAccount = ({
    registration_credential: credential = '',
  }: {
    registration_credential?: string
  }) => {
    const account = findAccountByHandle(accounts, credential)
    if (!account) throw new HttpError(404, 'This person no longer has an account.')
    return account
  }

  serve(backend, createGroup, ({ group_name: name }, user) => {
    const { username, id } = user
    // Don't check the username, which may be longer than a group name.
    const group = groups.create(id, name ? trimAndValidateName(name) : username, { isUnnamed: !name })
    const variables = { dto_user_id: id, username, user_name: username }
    groupMessages.postNotice(group, 'create_group_success', variables)
    return { success: true, cooperation_group_id: group.id, third_chat_group_id: group.imId }
  })

  serve(backend, addGroupMembers, ({ group_id, user_infos }, user) => {
    const group = membership.requireEditableGroup(user, groups.byId(group_id))
    // All handles are resolved before anybody is added. If one of three people has no account, the
    // request ends with 404 and none of the three joins.
    const invited = user_infos.map((info) => ({ account: requireAccount(info), roleId: info.role_id }))
    membership.addMembers(group, user, invited)
    return { success: true, message: '' }
  })

  serve(backend, removeGroupMembers, ({ group_id, user_infos }, user) => {
    const group = membership.requireGroup(user, groups.byId(group_id))
    const membersToRemove = user_infos.map(requireAccount)
    // Passing requireGroup isn't enough here: editors can invite people, but they get a 403 when
    // they try to remove somebody.
    if (roleIn(group, user.id) !== 'owner') {
      throw new HttpError(403, 'Only the group’s owner can remove people.')
    }
    // The whole list is checked before the first removal, so a list with an editor and the owner
    // removes neither. Owners can't remove themselves this way either and have to use quitGroup.
    if (membersToRemove.some(({ id }) => roleIn(group, id) === 'owner')) {
      throw new HttpError(403, 'You can’t remove the group’s owner.')
    }
    // Another request may have removed some of the members already.
    for (const { id } of membersToRemove.filter(({ id }) => isMember(group, id)))
      membership.removeMember(group, id, { isKicked: true })
    return { success: true, message: '' }
  })

  serve(backend, quitGroup, ({ group_id }, user) => {
    const group = membership.requireGroup(user, groups.byId(group_id))
    if (group.type === GroupType.assistant)
      throw new HttpError(403, 'You can’t leave your chat with the assistant.')
    membership.removeMember(group, user.id)
    return { success: true, message: '' }
  })

  const requireGroupByCode = (code: string): Group => {
    const group = groups.byShareCode(code)
    if (!group) throw new HttpError(404, 'There’s no group with this code. Ask for a new invitation.')
    // The lookup returns the string 'gone' for a disbanded group. That string is truthy, so it
    // passes the check above and needs its own comparison before the result can be used as a
    // group.
    if (group === 'gone') throw new HttpError(410, 'This group chat has been disbanded.')
    return group
  }

  serve(backend, getGroupInfoByShareCode, ({ code }, { id }) => {
    // Must come before requireGroupByCode, which would turn a disbanded group into a 410. This
    // endpoint reports it as an ordinary reply, whereas an unknown code still gets a 404.
    if (groups.byShareCode(code) === 'gone') return { success: false, code: 'missing' }
    const group = requireGroupByCode(code)
    // If the caller may not see a parent, this is undefined, and both parent fields of the reply
    // become null.
    const parent = groups.parentVisibleTo(id, group)
    const game = group.extension?.game_info as { game_is_teen_mode?: boolean } | undefined
    return {
      success: true,
      group_name: group.name,
      group_type: group.type ?? null,
      code,
      is_in_group: isMember(group, id),
      third_chat_group_id: group.imId,
      parent_third_chat_group_id: parent?.imId ?? null,
      parent_group_name: parent?.name ?? null,
      game_is_teen_mode: game?.game_is_teen_mode ?? null,
    }
  })

  const join = (code: string, user: Account, method: JoinMethod) => {
    const group = requireGroupByCode(code)
    // A code alone never opens somebody's chat with the assistant, whichever of the two endpoints
    // it is sent to.
    if (group.type === GroupType.assistant) throw new HttpError(403, 'This chat is private.')
    membership.join(group, user, method)
    return { success: true, message: '', data: { third_chat_group_id: group.imId } }
  }

  serve(backend, joinGroupByShareCode, ({ group_share_code }, user) =>
    join(group_share_code, user, 'share_code'),
  )

  serve(backend, joinFanGroup, ({ auth_code }, user) => join(auth_code, user, 'official_group'))
}

/**
 * Names may have 100 visible characters. This also limits their size, because a single visible character can consist of
 * any number of UTF-16 code units.
 */
export const maxNameCodeUnits = 2000

/** Returns the trimmed name, or throws. `maxLength` counts visible characters: a family emoji is one. */
export function trimAndValidateName(name: string, maxLength = 100): string {
  const validName = validateName(name)
  // Both limits apply to the name before trimming, so outer spaces count. 100 family emoji of 11
  // code units each make 1100 and pass, but an "e" with 2000 combining accents has 2001 code units
  // and fails, although it is one visible character.
  if (name.length > maxNameCodeUnits || truncateGraphemes(name, maxLength) !== name) {
    throw new HttpError(400, 'That name is too long. Please choose a shorter one.')
  }
  return validName.trim()
}
