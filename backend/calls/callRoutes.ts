import {
  generateRtcUserToken,
  getChannelStatus,
  getRtcUser,
  inviteZorvi,
  logRtcOperation,
  RtcOperation,
  startTranscription,
  stopTranscription,
} from '../../src/model/call/rtcCalls'
import { assistantRtcId, transcriberRtcIds } from '../../src/model/call/rtcUsers'
import { encodeSubtitleMessage } from '../../src/model/call/SubtitleMessage'
import type { Backend } from '../Backend'
import { GroupMembership } from '../groups/GroupMembership'
import { assistantId, type Group } from '../groups/Groups'
import { imUserId } from '../messaging/imUserId'
import { serve } from '../serve'
import { AssistantInCall } from './AssistantInCall'
import { RtcUserIds } from './RtcUserIds'
import { type Participant, VoiceChannels } from './VoiceChannels'
import { voiceSocketRoutes } from './voiceSocketRoutes'

/** The calls of the groups: who may enter, who is there, and what the assistant does in them. */
export function callRoutes(backend: Backend): void {
  const { groups, groupMessages, messageNotifications, messaging, settings, store } = backend
  const membership = new GroupMembership(backend)
  const users = new RtcUserIds(store)
  const channels = new VoiceChannels(store, settings.iceServers ?? [])
  const assistant = new AssistantInCall(backend, (group, text, isFinal, language) =>
    write(group, assistantRtcId, text, isFinal, language),
  )
  voiceSocketRoutes(backend, channels)
  groups.onBeforeLeave(({ id }, userId) => channels.expel({ channelId: id, userId: users.rtcIdOf(userId) }))
  messageNotifications.isInCall = ({ id }, userId) =>
    channels.isInCall({ channelId: id, userId: users.rtcIdOf(userId) })
  backend.accounts.onPasswordChange((userId) => channels.signOut(users.rtcIdOf(userId)))

  /** Somebody's words, for all to read. */
  const write = ({ id }: Group, uid: number, text: string, isFinal: boolean, culture = '') =>
    channels.broadcast(id, encodeSubtitleMessage({ uid, words: [{ text, isFinal }], culture }))

  const personAt = ({ channelId, userId }: Participant) => {
    const group = groups.byId(channelId)
    const accountId = users.accountIdOf(userId)
    return group && accountId ? { group, person: groupMessages.userIn(group, accountId) } : undefined
  }

  /** Who has begun a call since they last asked for a way into one: whoever answers may come into one that is over. */
  const beginners = new Set<string>()
  /** The groups with a call that nobody has begun; whoever has may come before the report of it. */
  const unbegun = new Set<string>()
  const tellOfBeginning = (group: Group, { username }: { username: string }) =>
    groupMessages.postNotice(group, 'voice_call_started', { username })

  channels.listener = {
    onCallStart(place) {
      const found = personAt(place)
      if (!found) return
      if (beginners.has(found.person.id)) tellOfBeginning(found.group, found.person)
      else unbegun.add(found.group.id)
    },
    onCallEnd(place) {
      const wasBegun = !unbegun.delete(place.channelId)
      const found = personAt(place)
      if (!found) return
      if (wasBegun) groupMessages.postNotice(found.group, 'voice_call_ended')
      callOff(found.group, found.person.id)
    },
    onCaption(place, text, isFinal) {
      const found = personAt(place)
      const guests = channels.userIds(place.channelId)
      if (!found || !guests.includes(transcriberRtcIds[0]!)) return
      write(found.group, place.userId, text, isFinal)
      const isAloneWithAssistant = guests.length === 2 + transcriberRtcIds.length
      if (!isFinal || !guests.includes(assistantRtcId)) return
      assistant
        .handleSpeech({ ...found, text, isAloneWithAssistant })
        .catch((error) => console.error('The assistant lost its thread in a call:', error))
    },
  }

  /** Nobody is in its call but the services. */
  const isDeserted = ({ id }: Group) => !channels.userIds(id).some((userId) => users.accountIdOf(userId))

  /** Who was the last to leave has told so, unless the phone was gone before it could. */
  function callOff({ id, imId }: Group, personId: string): void {
    const rtc = { channelId: id, groupId: imId, thirdId: imId, userId: personId, targets: null }
    const payload = { third_chat_group_id: imId, sender_user: { id: imUserId(personId) }, rtc }
    messaging.sendSignal({
      id: crypto.randomUUID(),
      groupId: imId,
      from: imUserId(personId),
      event: 'rtc_group_cancel',
      params: { app_customexts: JSON.stringify(payload) },
    })
  }

  serve(backend, generateRtcUserToken, ({ group_id }, person) => {
    const group = membership.requireGroup(person, groups.byImId(group_id))
    beginners.delete(person.id)
    const userId = users.rtcIdOf(person.id)
    const token = channels.issueToken({ channelId: group.id, userId })
    return { token, channel_id: group.id, rtc_user_id: String(userId) }
  })

  serve(backend, logRtcOperation, ({ channel_id, operation_type }, person) => {
    const group = membership.requireGroup(person, groups.byId(channel_id))
    if (operation_type === RtcOperation.created) {
      beginners.add(person.id)
      if (unbegun.delete(group.id)) tellOfBeginning(group, person)
    }
    // Called off before anybody was there: the services would wait for ever.
    if (operation_type === RtcOperation.cancelled && isDeserted(group)) {
      for (const userId of channels.userIds(group.id)) channels.removeService(group.id, userId)
    }
    return { success: true }
  })

  serve(backend, inviteZorvi, ({ channel_id }, person) => {
    channels.addService(membership.requireGroup(person, groups.byId(channel_id)).id, assistantRtcId)
    return { success: true }
  })

  serve(backend, startTranscription, ({ channel_id }, person) => {
    const group = membership.requireGroup(person, groups.byId(channel_id))
    for (const userId of transcriberRtcIds) channels.addService(group.id, userId)
    return { success: true }
  })

  serve(backend, stopTranscription, ({ channel_id }, person) => {
    const group = membership.requireGroup(person, groups.byId(channel_id))
    if (isDeserted(group)) for (const userId of transcriberRtcIds) channels.removeService(group.id, userId)
    return { success: true }
  })

  serve(backend, getChannelStatus, ({ channel_id }, person) => {
    const group = membership.requireGroup(person, groups.byId(channel_id))
    const members = channels.userIds(group.id).flatMap((userId) => {
      const accountId = userId === assistantRtcId ? assistantId : users.accountIdOf(userId)
      if (!accountId) return []
      const { username, usernick, avatar_url } = groupMessages.userIn(group, accountId)
      const name = accountId === assistantId ? (usernick ?? username) : username
      return { user_id: accountId, username: name, avatar_url, rtc_user_id: String(userId) }
    })
    return {
      status: 'success',
      message: '',
      timestamp: new Date().toISOString(),
      members,
      is_member: members.some(({ user_id }) => user_id === person.id) ? 1 : 0,
      member_count: members.length,
    }
  })

  serve(backend, getRtcUser, ({ rtc_user_id }) => {
    const number = Number(rtc_user_id)
    const account = backend.accounts.byId(users.accountIdOf(number) ?? '')
    if (number !== assistantRtcId && !account)
      return { status: 404, message: 'There’s no user with this number.', user: {} }
    const user = account
      ? { id: account.id, username: account.username, avatar_url: account.avatarUrl }
      : { id: assistantId, username: 'Zorvi', avatar_url: '/pictures/ic_group_zovri_avatar.svg' }
    return { status: 200, message: '', user: { ...user, is_active: true } }
  })
}
