import { isDeepStrictEqual } from 'node:util'
import {
  deleteGroupPersona,
  renameGroup,
  setGroupMuted,
  setGroupPersonaTrait,
  updateAssistantProfile,
  updateGroupNickname,
} from '../../src/model/group/settingCalls'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { serve } from '../serve'
import { GroupMembership } from './GroupMembership'
import { checkName } from './memberRoutes'
import { personaOptions } from './personaOptions'

/** What members set for the whole group, and what for themselves. */
export function groupSettingRoutes(backend: Backend): void {
  const { files, groups, groupMessages } = backend
  const membership = new GroupMembership(backend)

  serve(backend, renameGroup, ({ group_id, new_name }, person) => {
    const group = membership.requireEditableGroup(person, groups.byId(group_id))
    const name = checkName(new_name)
    if (name === group.name) return { success: true }
    groups.update(group.id, { name, isUnnamed: false })
    const { username } = person
    const variables = { dto_user_id: person.id, username, user_name: username, new_name: name }
    groupMessages.postNotice(groups.byId(group.id)!, 'group_renamed', variables)
    return { success: true }
  })

  serve(backend, updateGroupNickname, ({ group_id, group_nickname, user_id }, person) => {
    const group = membership.requireGroup(person, groups.byId(group_id))
    if (user_id !== person.id) throw new Refusal(403, 'You can only change your own name.')
    groups.updateMember(group.id, person.id, { alias: checkName(group_nickname, 32) })
    // The others are told that something is new.
    groups.update(group.id, {})
    return { success: true, message: '' }
  })

  serve(backend, setGroupMuted, ({ group_id, is_disturb }, person) => {
    const group = membership.requireGroup(person, groups.byId(group_id))
    groups.setMuted(group.id, person.id, is_disturb === 1)
    return { success: true }
  })

  serve(backend, setGroupPersonaTrait, ({ third_group_id, group_id, type, code }, person) => {
    const found = third_group_id ? groups.byImId(third_group_id) : groups.byId(group_id ?? '')
    const group = membership.requireEditableGroup(person, found)
    const options = Object.hasOwn(personaOptions, type) ? personaOptions[type]! : []
    if (!options.includes(code)) throw new Refusal(400, 'This option doesn’t exist.')
    groups.update(group.id, { persona: { ...group.persona, [type]: code } })
    return { success: true }
  })

  serve(backend, deleteGroupPersona, ({ group_id }, person) => {
    const group = membership.requireEditableGroup(person, groups.byId(group_id))
    groups.update(group.id, { persona: {} })
    return { success: true }
  })

  serve(backend, updateAssistantProfile, (question, person, { request }) => {
    const { third_chat_group_id: imGroupId, zorvi_nickname: nickname, img_url: picture } = question
    const group = membership.requireEditableGroup(person, groups.byImId(imGroupId))
    const file = files.byPath(picture ?? '')
    if (picture && !file?.type.startsWith('image/'))
      throw new Refusal(400, 'This file isn’t an image. Please choose another one.')
    const assistant = {
      nickname: nickname ? checkName(nickname) : group.assistant.nickname,
      // Every member's phone will fetch it: only from here.
      avatarUrl: file ? backend.originOf(request) + files.pathOf(file) : group.assistant.avatarUrl,
    }
    if (!isDeepStrictEqual(assistant, group.assistant)) groupMessages.renameAssistant(group, assistant)
    return { success: true, message: '' }
  })
}
