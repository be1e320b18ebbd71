/*
 * Registers the endpoints that describe groups to the app: their ids, members, details, roles and
 * persona options, and the one that finds or creates a person's chat with the assistant. Requests
 * that name a group look it up by either of its two ids and hand the result to
 * membership.requireGroup together with the caller, and the reply is built from the group that
 * this returns. Only the assistant chat is ever created here; the other handlers just read.
 */
import { GroupType } from '../../src/model/group/GroupExtension'
import {
  createZorviGroup,
  getGroupId,
  getGroupInfo,
  getGroupUsers,
  getPersonaOptions,
  getRoles,
} from '../../src/model/group/groupCalls'
import type { Backend } from '../Backend'
import { serve } from '../serve'
import { groupRoles } from '../settings/groupRoles'
import { requestLanguage, translate } from '../translate'
import { GroupMembership } from './GroupMembership'
import { isMember, type Member } from './Groups'
import { hiddenCredential } from './hiddenCredential'
import { ContentType } from './MessagePayload'
import { personaOptions } from './personaOptions'

export function groupRoutes(backend: Backend): void {
  const { accounts, groups, groupMessages, relationships } = backend
  const membership = new GroupMembership(backend)

  /** Asked for at every start: each person has one such group. */
  serve(backend, createZorviGroup, (_, { id }) => {
    // Searches for a chat of this type with the person in it, so a repeated call returns the
    // existing ids.
    let group = groups.all().find((group) => group.type === GroupType.assistant && isMember(group, id))
    if (!group) {
      group = groups.create(id, 'Zorvi', { type: GroupType.assistant })
      // Posted only when the chat has just been created, otherwise the welcome would appear again
      // at every start.
      groupMessages.post(group, {
        content_type: ContentType.welcomeToZorvi,
        content: 'Welcome to Zorvi Group Chat!',
        translation: { key: 'welcome_to_zorvi' },
      })
    }
    return { success: true, third_chat_group_id: group.imId, cooperation_group_id: group.id }
  })

  serve(backend, getGroupId, ({ third_chat_group_id }, person) => ({
    success: true,
    group_id: membership.requireGroup(person, groups.byImId(third_chat_group_id)).id,
  }))

  /** `group_id` is the messaging service's id here, and only here. */
  serve(backend, getGroupUsers, ({ group_id }, person) => {
    const group = membership.requireGroup(person, groups.byImId(group_id))
    const record = (member: Member) => {
      const account = accounts.byId(member.userId)
      // Contact details of a member marked isUnasked are withheld from everybody but that member.
      // Phone and email are then null, and the credential below falls back to the hidden one,
      // which can still be used to invite the person.
      const reachable = member.isUnasked && member.userId !== person.id ? undefined : account
      // The name and avatar come from the group's messages and not from the account, so a member
      // without an account still gets a record, with null for the credential and auth_type.
      const { username, usernick, avatar_url } = groupMessages.userIn(group, member.userId)
      return {
        id: member.userId,
        user_phone: reachable?.phone ?? null,
        email: reachable?.email ?? null,
        authentication: false,
        avatar_url,
        username,
        usernick: usernick ?? null,
        remark_name: relationships.remarkNameFor(person.id, member.userId),
        role_id: member.roleId,
        registration_credential: reachable?.email ?? (account ? hiddenCredential(account) : null),
        auth_type: account ? 'email' : null,
        user_identities: [],
      }
    }
    const users = group.members.map(record)
    return { success: true, users, current_user: users.find(({ id }) => id === person.id) }
  })

  serve(backend, getGroupInfo, ({ third_chat_group_id: imGroupId, group_id: groupId }, person) => {
    // The messaging service's id wins if both ids are sent. The group's own id counts only if the
    // other is missing or empty.
    const group = membership.requireGroup(
      person,
      imGroupId ? groups.byImId(imGroupId) : groups.byId(groupId ?? ''),
    )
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

  serve(backend, getRoles, () => ({ group_chat: Object.values(groupRoles) }))

  serve(backend, getPersonaOptions, ({ third_group_id }, person, { request }) => {
    const { persona } = membership.requireGroup(person, groups.byImId(third_group_id))
    const language = requestLanguage(request.headers)
    // These kinds drive all three maps below. A kind that the group hasn't set appears with an
    // empty key, and a stored kind that isn't listed in personaOptions is left out.
    const kinds = Object.entries(personaOptions)
    const named = (options: readonly string[]) =>
      options.map((key) => ({ key, name: translate(language, key) }))
    // If the kind MBTI is set to INTJ, data holds the translated name and data_key holds INTJ
    // itself. The options of each kind are spread last at the top level, so a kind called data or
    // data_key would replace one of these maps.
    return {
      data: Object.fromEntries(kinds.map(([kind]) => [kind, translate(language, persona[kind] ?? '')])),
      data_key: Object.fromEntries(kinds.map(([kind]) => [kind, persona[kind] ?? ''])),
      ...Object.fromEntries(kinds.map(([kind, options]) => [kind, named(options)])),
    }
  })
}
