/*
 * Registers the endpoints for making a group, inviting and removing people, leaving, and looking
 * up or joining a group by its code, and exports the check for names. People in a request are
 * found by credential through accountOf, and groups either by id with a membership check or by
 * code through groupWith. A failed check throws a Refusal with a status and a message, and the
 * checks made here come before any change to the membership. Both endpoints for joining share one
 * helper.
 */
import { truncateGraphemes } from '../../src/core/format/truncateGraphemes'
import { GroupType } from '../../src/model/group/GroupExtension'
import {
  addMembers,
  createGroup,
  deleteMembers,
  getGroupInfoByShareCode,
  joinFanGroup,
  joinGroupByShareCode,
  quitGroup,
} from '../../src/model/group/memberCalls'
import type { Account } from '../accounts/Accounts'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { serve } from '../serve'
import { GroupMembership, type JoinMethod } from './GroupMembership'
import { type Group, isMember, roleIn } from './Groups'
import { findAccount } from './hiddenCredential'

/** Making groups, and the ways into them and out of them. */
export function memberRoutes(backend: Backend): void {
  const { accounts, groups, groupMessages } = backend
  const membership = new GroupMembership(backend)
  // Groups without a chosen name are called after their members, so a new username has to be
  // carried into each group of that person.
  accounts.onProfileChange((userId) => {
    for (const { id } of groups.ofUser(userId)) membership.updateDefaultName(id)
  })

  const accountOf = ({ registration_credential: credential = '' }: { registration_credential?: string }) => {
    // Tries the credential as the hidden figures of an id first, then as an email address, then as
    // a phone number. A sign that isn't a hidden figure becomes -1, so ordinary text such as "ab"
    // gives "-1-1".
    const account = findAccount(accounts, credential)
    if (!account) throw new Refusal(404, 'This person no longer has an account.')
    return account
  }

  serve(backend, createGroup, ({ group_name: name }, person) => {
    const { username, id } = person
    // A person's name may be longer than a group's.
    const group = groups.create(id, name ? checkName(name) : username, { isUnnamed: !name })
    const variables = { dto_user_id: id, username, user_name: username }
    groupMessages.postNotice(group, 'create_group_success', variables)
    return { success: true, cooperation_group_id: group.id, third_chat_group_id: group.imId }
  })

  serve(backend, addMembers, ({ group_id, user_infos }, person) => {
    const group = membership.requireEditableGroup(person, groups.byId(group_id))
    // Everybody is looked up before the first invitation. One person without an account ends the
    // request with 404, and nobody is invited.
    const invited = user_infos.map((info) => ({ account: accountOf(info), roleId: info.role_id }))
    membership.invite(group, person, invited)
    return { success: true, message: '' }
  })

  serve(backend, deleteMembers, ({ group_id, user_infos }, person) => {
    const group = membership.requireGroup(person, groups.byId(group_id))
    const people = user_infos.map(accountOf)
    // Members who aren't the owner pass requireGroup, so the role needs this check of its own.
    if (roleIn(group, person.id) !== 'owner') {
      throw new Refusal(403, 'Only the group’s owner can remove people.')
    }
    // Checks the complete list first, so that a request naming the owner among others removes
    // nobody at all.
    if (people.some(({ id }) => roleIn(group, id) === 'owner')) {
      throw new Refusal(403, 'You can’t remove the group’s owner.')
    }
    // Somebody else may have been faster.
    for (const { id } of people.filter(({ id }) => isMember(group, id))) membership.leave(group, id, true)
    return { success: true, message: '' }
  })

  serve(backend, quitGroup, ({ group_id }, person) => {
    const group = membership.requireGroup(person, groups.byId(group_id))
    if (group.type === GroupType.assistant)
      throw new Refusal(403, 'You can’t leave your chat with the assistant.')
    membership.leave(group, person.id)
    return { success: true, message: '' }
  })

  const groupWith = (code: string): Group => {
    const group = groups.byShareCode(code)
    if (!group) throw new Refusal(404, 'There’s no group with this code. Ask for a new invitation.')
    // 'gone' is a truthy string, so the check above lets it through. It has to be ruled out before
    // the result is returned as a group.
    if (group === 'gone') throw new Refusal(410, 'This group chat has been disbanded.')
    return group
  }

  serve(backend, getGroupInfoByShareCode, ({ code }, { id }) => {
    // Answers for a disbanded group before groupWith can throw its 410. An unknown code still ends
    // in a 404.
    if (groups.byShareCode(code) === 'gone') return { success: false, code: 'missing' }
    const group = groupWith(code)
    const isHere = isMember(group, id)
    // A group without a parent gives undefined here, and so do the two parent fields in the end.
    // Otherwise a member sees the parent only while belonging to it as well, and somebody still
    // outside sees it unless it is a chat with the assistant.
    const startedIn = groups.byId(group.parentId ?? '')
    // Players come there with the game, but for somebody's own chat with the assistant. They may have left it since.
    const isOpen = startedIn && (isHere ? isMember(startedIn, id) : startedIn.type !== GroupType.assistant)
    const parent = isOpen ? startedIn : undefined
    // The type is only asserted, so each step allows for a missing value. A stored false stays
    // false in the reply, and only a missing one becomes null.
    const game = group.extension?.game_info as { game_is_teen_mode?: boolean } | undefined
    return {
      success: true,
      group_name: group.name,
      group_type: group.type ?? null,
      code,
      is_in_group: isHere,
      third_chat_group_id: group.imId,
      parent_third_chat_group_id: parent?.imId ?? null,
      parent_group_name: parent?.name ?? null,
      game_is_teen_mode: game?.game_is_teen_mode ?? null,
    }
  })

  const join = (code: string, person: Account, way: JoinMethod) => {
    const group = groupWith(code)
    // Refuses before membership.join is reached, so having the code of an assistant chat isn't
    // enough to enter it.
    if (group.type === GroupType.assistant) throw new Refusal(403, 'This chat is private.')
    membership.join(group, person, way)
    return { success: true, message: '', data: { third_chat_group_id: group.imId } }
  }

  serve(backend, joinGroupByShareCode, ({ group_share_code }, person) =>
    join(group_share_code, person, 'share_code'),
  )

  serve(backend, joinFanGroup, ({ auth_code }, person) => join(auth_code, person, 'official_group'))
}

/** Of a name, however few letters they are. */
export const maxNameCodeUnits = 2000

/** As people count: a family of four is one letter. */
export function checkName(name: string, most = 100): string {
  // Comes before the length check, so a long run of spaces is reported as a missing name and not
  // as one that is too long.
  if (name.trim() === '') throw new Refusal(400, 'Please enter a name.')
  // Measures the name with its outer spaces, which are only trimmed on return. The plain length is
  // compared first, so a huge string is refused without being split into visible characters.
  // Exactly 2000 code units still pass this first half.
  if (name.length > maxNameCodeUnits || truncateGraphemes(name, most) !== name) {
    throw new Refusal(400, 'That name is too long. Please choose a shorter one.')
  }
  return name.trim()
}
