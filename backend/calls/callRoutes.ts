/*
 * Connects voice calls on the signaling server with groups, chat and the assistant. A client
 * requests a token for its group, whose id is also the channel id, and joins over the socket;
 * other routes add or remove bots and report that a call was created or canceled. Call events come
 * back through the listener and become notices, subtitles and spoken answers. Two sets in memory
 * match the report of a started call with the first join, whichever comes first.
 */
import {
  addAssistantToCall,
  CallOperation,
  getCallToken,
  getChannelStatus,
  getUserByRtcId,
  logCallOperation,
  startTranscription,
  stopTranscription,
} from '../../src/model/call/rtcEndpoints'
import { assistantRtcId, transcriberRtcIds } from '../../src/model/call/rtcUsers'
import { encodeSubtitleMessage } from '../../src/model/call/SubtitleMessage'
import type { Backend } from '../Backend'
import { GroupMembership } from '../groups/GroupMembership'
import { assistantId, type Group } from '../groups/Groups'
import { imUserId } from '../messaging/imUserId'
import { serve } from '../serve'
import { callSignalingRoutes } from './callSignalingRoutes'
import { RtcUserIds } from './RtcUserIds'
import { type Participant, SignalingServer } from './SignalingServer'
import { spokenText } from './spokenText'

/** Voice calls in groups: access, participants, notices in the chat, subtitles and the assistant. */
export function callRoutes(backend: Backend): void {
  const { groups, groupMessages, messageNotifications, messaging, settings, store } = backend
  const membership = new GroupMembership(backend)
  const rtcUserIds = new RtcUserIds(store)
  const signalingServer = new SignalingServer(store, settings.iceServers ?? [])
  callSignalingRoutes(backend, signalingServer)
  groups.onBeforeLeave(({ id }, userId) =>
    signalingServer.expel({ channelId: id, userId: rtcUserIds.rtcIdOf(userId) }),
  )
  messageNotifications.isInCall = ({ id }, userId) =>
    signalingServer.isInCall({ channelId: id, userId: rtcUserIds.rtcIdOf(userId) })
  // An open call ends along with the old password: the client's socket is closed with
  // `rejectedCloseCode`.
  backend.accounts.onPasswordChange((userId) => signalingServer.signOut(rtcUserIds.rtcIdOf(userId)))

  /** Sends a subtitle to everyone in the call. */
  const sendSubtitle = ({ id }: Group, uid: number, text: string, isFinal: boolean, language = '') =>
    signalingServer.broadcastSubtitles(
      id,
      encodeSubtitleMessage({ uid, words: [{ text, isFinal }], culture: language }),
    )

  // Undefined if the group is unknown or the number belongs to no account, as with bots. The
  // listener then posts and sends nothing.
  const findGroupAndUser = ({ channelId, userId }: Participant) => {
    const group = groups.byId(channelId)
    const accountId = rtcUserIds.accountIdOf(userId)
    return group && accountId ? { group, user: groupMessages.userIn(group, accountId) } : undefined
  }

  /**
   * Users who have reported that they started a call since they last requested a token. Without that report, the first
   * user in a channel may have answered a call that is already over.
   */
  const callStarterIds = new Set<string>()
  /** Groups with a call that nobody has reported as started. The caller may join before their report arrives. */
  const groupIdsWithUnreportedCall = new Set<string>()
  const postCallStarted = (group: Group, { username }: { username: string }) =>
    groupMessages.postNotice(group, 'voice_call_started', { username })

  signalingServer.listener = {
    onCallStart(participant) {
      // If the report came before the join, the notice is posted now. Otherwise the group is
      // remembered, and `logCallOperation` posts the notice once the report arrives.
      const groupAndUser = findGroupAndUser(participant)
      if (!groupAndUser) return
      if (callStarterIds.has(groupAndUser.user.id)) postCallStarted(groupAndUser.group, groupAndUser.user)
      else groupIdsWithUnreportedCall.add(groupAndUser.group.id)
    },
    onCallEnd(participant) {
      // `delete` returns true if the start was still unreported. Such a call had no start notice,
      // so it gets no end notice either. This comes before the lookup so that the entry is gone in
      // any case and can't be matched with a report about a later call.
      const wasReported = !groupIdsWithUnreportedCall.delete(participant.channelId)
      const groupAndUser = findGroupAndUser(participant)
      if (!groupAndUser) return
      if (wasReported) groupMessages.postNotice(groupAndUser.group, 'voice_call_ended')
      cancelInvitation(groupAndUser.group, groupAndUser.user.id)
    },
    onCaption(participant, text, isFinal) {
      const groupAndUser = findGroupAndUser(participant)
      const participantIds = signalingServer.participantIds(participant.channelId)
      // Captions are dropped unless transcription is on. Checking the first id is enough to tell,
      // as `startTranscription` adds all of them together.
      if (!groupAndUser || !participantIds.includes(transcriberRtcIds[0]!)) return
      sendSubtitle(groupAndUser.group, participant.userId, text, isFinal)
      // Interim captions are shown but not answered: the assistant gets only finished ones, and
      // only while it is in the call.
      if (!isFinal || !participantIds.includes(assistantRtcId)) return
      // Only the counts are compared. With two transcriber ids, for example, four participants
      // mean that the speaker is alone with the assistant, and a fifth that somebody else is
      // there.
      const idsIfAlone = [participant.userId, assistantRtcId, ...transcriberRtcIds]
      const { group, user: speaker } = groupAndUser
      const isAloneWithAssistant = participantIds.length === idsIfAlone.length
      // The callback's `isFinal` belongs to the answer, not to the caption that prompted it.
      backend.answerSpeech({ group, speaker, text, isAloneWithAssistant }, (answer, isFinal, language) =>
        sendSubtitle(group, assistantRtcId, spokenText(answer, language), isFinal, language),
      )
    },
  }

  /** True if only bots are in the group's call. */
  const isCallEmpty = ({ id }: Group) =>
    !signalingServer.participantIds(id).some((userId) => rtcUserIds.accountIdOf(userId))

  /**
   * Stops the ringing on other phones. The app of the last user does this when they hang up, but not if it lost its
   * connection.
   */
  function cancelInvitation({ id, imId }: Group, userId: string): void {
    const rtc = { channelId: id, groupId: imId, thirdId: imId, userId, targets: null }
    const payload = { third_chat_group_id: imId, sender_user: { id: imUserId(userId) }, rtc }
    messaging.sendEphemeral({
      id: crypto.randomUUID(),
      groupId: imId,
      from: imUserId(userId),
      event: 'rtc_group_cancel',
      params: { app_customexts: JSON.stringify(payload) },
    })
  }

  serve(backend, getCallToken, ({ group_id }, user) => {
    const group = membership.requireGroup(user, groups.byImId(group_id))
    // A new token begins a new attempt, so an earlier report no longer counts. Otherwise somebody
    // who once started a call would be announced as the starter of a later one they only answered.
    callStarterIds.delete(user.id)
    const userId = rtcUserIds.rtcIdOf(user.id)
    const token = signalingServer.issueToken({ channelId: group.id, userId })
    return { token, channel_id: group.id, rtc_user_id: String(userId) }
  })

  serve(backend, logCallOperation, ({ channel_id, operation_type }, user) => {
    const group = membership.requireGroup(user, groups.byId(channel_id))
    if (operation_type === CallOperation.created) {
      callStarterIds.add(user.id)
      // True only if somebody joined before this report. The notice is then posted late, and just
      // once because the entry is gone.
      if (groupIdsWithUnreportedCall.delete(group.id)) postCallStarted(group, user)
    }
    // The call was canceled before anybody joined, so its bots would wait in vain.
    if (operation_type === CallOperation.cancelled && isCallEmpty(group)) {
      for (const userId of signalingServer.participantIds(group.id))
        signalingServer.removeBot(group.id, userId)
    }
    return { success: true }
  })

  serve(backend, addAssistantToCall, ({ channel_id }, user) => {
    signalingServer.addBot(membership.requireGroup(user, groups.byId(channel_id)).id, assistantRtcId)
    return { success: true }
  })

  serve(backend, startTranscription, ({ channel_id }, user) => {
    const group = membership.requireGroup(user, groups.byId(channel_id))
    for (const userId of transcriberRtcIds) signalingServer.addBot(group.id, userId)
    return { success: true }
  })

  serve(backend, stopTranscription, ({ channel_id }, user) => {
    const group = membership.requireGroup(user, groups.byId(channel_id))
    // Transcription is shared by the whole call, so a request to stop has no effect while any user
    // with an account is still there.
    if (isCallEmpty(group))
      for (const userId of transcriberRtcIds) signalingServer.removeBot(group.id, userId)
    return { success: true }
  })

  serve(backend, getChannelStatus, ({ channel_id }, user) => {
    const group = membership.requireGroup(user, groups.byId(channel_id))
    // The assistant is mapped to its id by hand. Transcribers have no account and are left out:
    // one user, the assistant and running transcription give a `member_count` of 2.
    const members = signalingServer.participantIds(group.id).flatMap((userId) => {
      const accountId = userId === assistantRtcId ? assistantId : rtcUserIds.accountIdOf(userId)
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
      is_member: members.some(({ user_id }) => user_id === user.id) ? 1 : 0,
      member_count: members.length,
    }
  })

  serve(backend, getUserByRtcId, ({ rtc_user_id }) => {
    const rtcId = Number(rtc_user_id)
    const account = backend.accounts.byId(rtcUserIds.accountIdOf(rtcId) ?? '')
    // The assistant is described without an account, so a missing account is an error only for
    // other numbers.
    if (rtcId !== assistantRtcId && !account)
      return { status: 404, message: 'There’s no user with this number.', user: {} }
    const user = account
      ? { id: account.id, username: account.username, avatar_url: account.avatarUrl }
      : { id: assistantId, username: 'Zorvi', avatar_url: '/pictures/ic_group_zovri_avatar.svg' }
    return { status: 200, message: '', user: { ...user, is_active: true } }
  })
}
