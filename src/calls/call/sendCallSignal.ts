import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { AgoraLogic } from '../../im/AgoraLogic'
import { type RtcMessageModel, RtcSignal, serializeRtcSignal } from '../../model/call/RtcMessageModel'
import type { ImGroupId } from '../../model/group/ids'

/**
 * Sends the group a signal about a call. Without a connection, reconnects and drops the signal, because an outdated
 * call must not ring later.
 */
export async function sendCallSignal(
  signal: keyof typeof RtcSignal,
  imGroupId: ImGroupId,
  details: Pick<RtcMessageModel, 'channelId' | 'groupName' | 'targets'>,
): Promise<void> {
  const agora = locator.maybeFind(AgoraLogic)
  if (!agora?.client.isConnected) return agora?.sign()
  const client = agora.client
  const { id = '', username = '', avatarUrl = '' } = locator.find(StorageService).getUserInfoData()
  const rtc = {
    groupId: imGroupId,
    thirdId: imGroupId,
    userId: id,
    userName: username,
    avatarUrl,
    ...details,
  }
  try {
    await client.send(
      client.createMessage(imGroupId, RtcSignal[signal], serializeRtcSignal(rtc, client.currentUserId)),
    )
  } catch (error) {
    inAppLogUtil.logWarning(`Can't send the signal "${signal}": ${error}`)
  }
}
