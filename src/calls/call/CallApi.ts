import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import {
  addAssistantToCall,
  CallOperation,
  getChannelStatus,
  logCallOperation,
  startTranscription,
  stopTranscription,
} from '../../model/call/rtcEndpoints'
import { assistantRtcId } from '../../model/call/rtcUsers'
import type { GroupId } from '../../model/group/ids'
import { transcriptionFailedDialog } from '../callDialogs'

const maxAttempts = 5
const retryDelay = 5000

/**
 * Requests to the back end for one call. Keeps the call's own ids, because another call may start before it has ended.
 */
export class CallApi {
  private isEnded = false

  constructor(
    readonly channelId: GroupId,
    readonly rtcUserId: number,
  ) {}

  /** Returns whether the back end has logged the operation. */
  async logOperation(operation: keyof typeof CallOperation): Promise<boolean> {
    const response = await ask(logCallOperation, {
      channel_id: this.channelId,
      rtc_user_id: String(this.rtcUserId),
      operation_type: CallOperation[operation],
    })
    return isSuccessful(response)
  }

  /** Invites the assistant and starts the transcription. Resolves to false if that fails and the user gives up. */
  async startAssistantAndTranscription(): Promise<boolean> {
    if (this.isEnded) return true
    void ask(addAssistantToCall, { channel_id: this.channelId })
    while (!this.isEnded && !(await this.startTranscription())) {
      // Closing the dialog without a choice (undefined) counts as a retry.
      const shouldRetry = await transcriptionFailedDialog.open()
      if (shouldRetry === false) return false
    }
    return true
  }

  /** Stops all attempts to start the transcription. */
  cancelTranscriptionStart(): void {
    this.isEnded = true
    transcriptionFailedDialog.close()
  }

  /** Undefined if the request fails. */
  async fetchMembers() {
    const { data } = await ask(getChannelStatus, { channel_id: this.channelId })
    return data?.members?.map(({ rtc_user_id, username, avatar_url: avatarUrl }) => {
      return { rtcUserId: Number(rtc_user_id), username, avatarUrl }
    })
  }

  /** Returns whether only the assistant and the user are in the call. False if the members are unknown. */
  hasNoOtherMembers(members: readonly { rtcUserId: number }[] | undefined): boolean {
    return members?.every(({ rtcUserId }) => [assistantRtcId, this.rtcUserId].includes(rtcUserId)) ?? false
  }

  /** Ends the call for all members. */
  async endCallForAll(): Promise<void> {
    await Promise.all([
      this.logOperation('cancelled'),
      ask(stopTranscription, { channel_id: this.channelId }),
    ])
  }

  /** Also resolves to true if the call has ended meanwhile. */
  private async startTranscription(): Promise<boolean> {
    for (let attempt = 1; !this.isEnded; attempt++) {
      if (isSuccessful(await ask(startTranscription, { channel_id: this.channelId }))) return true
      if (this.isEnded) return true
      if (attempt === maxAttempts) return false
      await new Promise((resolve) => setTimeout(resolve, retryDelay))
    }
    return true
  }
}
