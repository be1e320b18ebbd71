/*
 * Builds a message from the stored user profile and the call's details and sends it to the group's
 * chat, logging a failed send instead of throwing.
 */
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { AgoraLogic } from '../../im/AgoraLogic'
import { CallSignal, type RtcMessageModel, serializeCallSignal } from '../../model/call/RtcMessageModel'
import type { ImGroupId } from '../../model/group/ids'

/**
 * Sends the group a signal about a call. Without a connection, reconnects and drops the signal, because an outdated
 * call must not ring later.
 */
export async function sendCallSignal(
  signal: keyof typeof CallSignal,
  imGroupId: ImGroupId,
  details: Pick<RtcMessageModel, 'channelId' | 'groupName' | 'targets'>,
): Promise<void> {
  const agora = locator.maybeFind(AgoraLogic)
  if (!agora?.client.isConnected) return agora?.sign()
  const client = agora.client
  const { id = '', username = '', avatarUrl = '' } = locator.find(StorageService).getUserInfoData()
  // The caller's `details` differ by signal: VoiceCall passes the channel id with "cancel", but
  // the group's name and targets with "invite".
  const rtc = {
    groupId: imGroupId,
    thirdId: imGroupId,
    userId: id,
    userName: username,
    avatarUrl,
    ...details,
  }
  // VoiceCall awaits the "cancel" signal before it sets its state to "over", so an error thrown
  // from here would leave that call stuck in "leaving".
  try {
    await client.send(
      client.createMessage(imGroupId, CallSignal[signal], serializeCallSignal(rtc, client.currentUserId)),
    )
  } catch (error) {
    inAppLogUtil.logWarning(`Can't send the signal "${signal}": ${error}`)
  }
}
