/*
 * Registers the endpoints that change a group's name, its assistant's persona and profile, and the
 * caller's own alias and mute setting. Changes that everybody sees require an editable group,
 * while the alias and muting only require membership. Input is validated before anything is
 * stored, and names go through trimAndValidateName.
 */
import { isDeepStrictEqual } from 'node:util'
import {
  renameGroup,
  resetAssistantPersona,
  setAssistantPersonaTrait,
  setGroupMuted,
  updateAssistantProfile,
  updateOwnGroupAlias,
} from '../../src/model/group/settingEndpoints'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { serve } from '../serve'
import { GroupMembership } from './GroupMembership'
import { trimAndValidateName } from './groupMembershipRoutes'
import { personaTraitOptions } from './personaTraitOptions'

/** Settings of a group, and of the user's membership. */
export function groupSettingRoutes(backend: Backend): void {
  const { files, groups, groupMessages } = backend
  const membership = new GroupMembership(backend)

  serve(backend, renameGroup, ({ group_id, new_name }, user) => {
    const group = membership.requireEditableGroup(user, groups.byId(group_id))
    const name = trimAndValidateName(new_name)
    // Compares the trimmed name, so sending " Picnic " to a group called "Picnic" stores nothing
    // and posts no notice. A generated name that is sent back unchanged also leaves isUnnamed as
    // it was.
    if (name === group.name) return { success: true }
    groups.update(group.id, { name, isUnnamed: false })
    const { username } = user
    const variables = { dto_user_id: user.id, username, user_name: username, new_name: name }
    // Reads the group again, so that the notice is posted with the group as stored after the
    // update.
    groupMessages.postNotice(groups.byId(group.id)!, 'group_renamed', variables)
    return { success: true }
  })

  serve(backend, updateOwnGroupAlias, ({ group_id, group_nickname, user_id }, user) => {
    const group = membership.requireGroup(user, groups.byId(group_id))
    // The request names a user, but even the owner can't set an alias for somebody else.
    if (user_id !== user.id) throw new HttpError(403, 'You can only change your own name.')
    groups.updateMember(group.id, user.id, { alias: trimAndValidateName(group_nickname, 32) })
    // Notify the other members' apps of the change.
    groups.update(group.id, {})
    return { success: true, message: '' }
  })

  serve(backend, setGroupMuted, ({ group_id, is_disturb }, user) => {
    const group = membership.requireGroup(user, groups.byId(group_id))
    // Only the number 1 mutes the group; any other value unmutes it.
    const isMuted = is_disturb === 1
    groups.setMuted(group.id, user.id, isMuted)
    return { success: true }
  })

  serve(backend, setAssistantPersonaTrait, ({ third_group_id, group_id, type, code }, user) => {
    const requested = third_group_id ? groups.byImId(third_group_id) : groups.byId(group_id ?? '')
    const group = membership.requireEditableGroup(user, requested)
    // Object.hasOwn keeps inherited names such as "constructor" from being taken for a trait. An
    // unknown type gets an empty list, and so the same 400 as an unknown code.
    const options = Object.hasOwn(personaTraitOptions, type) ? personaTraitOptions[type]! : []
    if (!options.includes(code)) throw new HttpError(400, 'This option doesn’t exist.')
    // The update replaces the whole persona, so the other traits have to be copied along with the
    // new one.
    groups.update(group.id, { persona: { ...group.persona, [type]: code } })
    return { success: true }
  })

  serve(backend, resetAssistantPersona, ({ group_id }, user) => {
    const group = membership.requireEditableGroup(user, groups.byId(group_id))
    groups.update(group.id, { persona: {} })
    return { success: true }
  })

  serve(backend, updateAssistantProfile, (fields, user, { request }) => {
    const { third_chat_group_id: imGroupId, zorvi_nickname: nickname, img_url: imageUrl } = fields
    const group = membership.requireEditableGroup(user, groups.byImId(imGroupId))
    const file = files.byPath(imageUrl ?? '')
    // An address that matches no stored file leaves file undefined and is refused here too.
    // Without an address the check is skipped and the current avatar stays.
    if (imageUrl && !file?.type.startsWith('image/'))
      throw new HttpError(400, 'This file isn’t an image. Please choose another one.')
    const assistant = {
      nickname: nickname ? trimAndValidateName(nickname) : group.assistant.nickname,
      // Only files from this back end, because every member's phone loads the avatar.
      avatarUrl: file ? backend.originOf(request) + files.pathOf(file) : group.assistant.avatarUrl,
    }
    // The object above is always new, so only a comparison by content can tell that nothing has
    // changed.
    if (!isDeepStrictEqual(assistant, group.assistant)) groupMessages.renameAssistant(group, assistant)
    return { success: true, message: '' }
  })
}
