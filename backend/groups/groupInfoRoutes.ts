/*
 * Answers the app's questions about groups: their ids, members, details, roles and the assistant's
 * persona. A group has two ids, its own and that of the messaging service, and endpoints differ in
 * which one they take, so each handler picks the matching lookup. Handlers that look up a group by
 * a requested id pass the result through requireGroup with the user before they return anything
 * about it.
 */
import { GroupType } from '../../src/model/group/GroupExtension'
import {
  createZorviGroup,
  getAssistantPersona,
  getGroupId,
  getGroupInfo,
  getGroupRoles,
  getGroupUsers,
} from '../../src/model/group/groupEndpoints'
import type { Backend } from '../Backend'
import { serve } from '../serve'
import { groupRoles } from '../settings/groupRoles'
import { languageFromHeaders, translate } from '../translate'
import { accountHandle } from './accountHandle'
import { GroupMembership } from './GroupMembership'
import { isMember, type Member } from './Groups'
import { ContentType } from './MessagePayload'
import { personaTraitOptions } from './personaTraitOptions'

export function groupInfoRoutes(backend: Backend): void {
  const { accounts, groups, groupMessages, contacts } = backend
  const membership = new GroupMembership(backend)

  /** Idempotent, because the app calls it at every start. Each user has one private chat with the assistant. */
  serve(backend, createZorviGroup, (_, { id }) => {
    // Finds the chat from an earlier start. The welcome message is posted just when a new one is
    // created, so repeated calls don't repeat it.
    let group = groups.all().find((group) => group.type === GroupType.assistant && isMember(group, id))
    if (!group) {
      group = groups.create(id, 'Zorvi', { type: GroupType.assistant })
      groupMessages.post(group, {
        content_type: ContentType.welcomeToZorvi,
        content: 'Welcome to Zorvi Group Chat!',
        translation: { key: 'welcome_to_zorvi' },
      })
    }
    return { success: true, third_chat_group_id: group.imId, cooperation_group_id: group.id }
  })

  serve(backend, getGroupId, ({ third_chat_group_id }, user) => ({
    success: true,
    group_id: membership.requireGroup(user, groups.byImId(third_chat_group_id)).id,
  }))

  /** Unlike in other endpoints, `group_id` is the messaging service's id. */
  serve(backend, getGroupUsers, ({ group_id }, user) => {
    const group = membership.requireGroup(user, groups.byImId(group_id))
    const toUserRecord = (member: Member) => {
      const account = accounts.byId(member.userId)
      // Phone and email are filled in for the requesting user's own record alone. Other members
      // have null there and are identified by the handle in registration_credential.
      const ownAccount = member.userId === user.id ? user : undefined
      const { username, usernick, avatar_url } = groupMessages.userIn(group, member.userId)
      return {
        id: member.userId,
        user_phone: ownAccount?.phone ?? null,
        email: ownAccount?.email ?? null,
        authentication: false,
        avatar_url,
        username,
        usernick: usernick ?? null,
        remark_name: contacts.remarkNameFor(user.id, member.userId),
        role_id: member.roleId,
        registration_credential: account ? accountHandle(account) : null,
        auth_type: account ? 'email' : null,
        user_identities: [],
      }
    }
    // current_user is the same record as in the list, picked out by id.
    const users = group.members.map(toUserRecord)
    return { success: true, users, current_user: users.find(({ id }) => id === user.id) }
  })

  // Accepts either id; the messaging service's id wins if both are given.
  serve(backend, getGroupInfo, ({ third_chat_group_id: imGroupId, group_id: groupId }, user) => {
    const group = membership.requireGroup(
      user,
      imGroupId ? groups.byImId(imGroupId) : groups.byId(groupId ?? ''),
    )
    // Here isUnnamed is turned around: a group that has been given a name counts as manually
    // edited. The chat and audio ids are the same, as both hold the messaging id.
    const data = {
      third_chat_group_id: group.imId,
      name: group.name,
      is_manually_edited: !group.isUnnamed,
      is_pre_existing_artifact: false,
      created_at: group.createdAt,
      is_deleted: false,
      bind_user_id:
        group.members.find((member) => member.roleId === groupRoles.owner.role_id)?.userId ?? null,
      discoverable: group.isDiscoverable,
      id: group.id,
      third_audio_group_id: group.imId,
      source: 2,
      cardinality: 1,
      updated_at: group.updatedAt,
      group_type: group.type ?? null,
      share_code: group.shareCode,
      hashtags: [],
      zorvi_nickname: group.assistant.nickname,
      zorvi_img: group.assistant.avatarUrl,
      group_avatar_url: group.avatarUrl ?? null,
    }
    return { success: true, message: '', data }
  })

  // Needs no group or membership check, because the answer is the same list for everyone.
  serve(backend, getGroupRoles, () => ({ group_chat: Object.values(groupRoles) }))

  serve(backend, getAssistantPersona, ({ third_group_id }, user, { request }) => {
    const { persona } = membership.requireGroup(user, groups.byImId(third_group_id))
    const language = languageFromHeaders(request.headers)
    const traits = Object.entries(personaTraitOptions)
    const translateOptions = (options: readonly string[]) =>
      options.map((key) => ({ key, name: translate(language, key) }))
    // Each trait appears three times: its current value translated under data, the same value as a
    // key under data_key, and its options at the top level under the trait's own name. An unset
    // trait becomes an empty string under data_key. The options are spread last, so a trait called
    // data or data_key would replace those objects.
    return {
      data: Object.fromEntries(traits.map(([kind]) => [kind, translate(language, persona[kind] ?? '')])),
      data_key: Object.fromEntries(traits.map(([kind]) => [kind, persona[kind] ?? ''])),
      ...Object.fromEntries(traits.map(([kind, options]) => [kind, translateOptions(options)])),
    }
  })
}
