import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import {
  getChannelStatus,
  inviteZorvi,
  logRtcOperation,
  RtcOperation,
  startTranscription,
  stopTranscription,
} from '../../model/call/rtcCalls'
import { assistantRtcId } from '../../model/call/rtcUsers'
import type { GroupId } from '../../model/group/ids'
import { transcriptionFailedDialog } from '../callDialogs'

const maxAttempts = 5
const retryDelay = 5000

/** What the back end does for one call. It goes by the call's own ids, also when another one has begun. */
export class CallApi {
  private isEnded = false

  constructor(
    readonly channelId: GroupId,
    readonly rtcUserId: number,
  ) {}

  /** False when the back end doesn't know of it. */
  async logOperation(operation: keyof typeof RtcOperation): Promise<boolean> {
    const reply = await ask(logRtcOperation, {
      channel_id: this.channelId,
      rtc_user_id: String(this.rtcUserId),
      operation_type: RtcOperation[operation],
    })
    return isSuccessful(reply)
  }

  /** Brings the assistant, and those who write along. Resolves to false when the user has had enough of trying. */
  async startAssistantAndTranscription(): Promise<boolean> {
    if (this.isEnded) return true
    void ask(inviteZorvi, { channel_id: this.channelId })
    while (!this.isEnded && !(await this.startTranscription())) {
      if ((await transcriptionFailedDialog.open()) === false) return false
    }
    return true
  }

  /** Nothing is started any more. */
  cancelStart(): void {
    this.isEnded = true
    transcriptionFailedDialog.close()
  }

  /** Who is there; undefined when the back end doesn't say. */
  async fetchMembers() {
    const { data } = await ask(getChannelStatus, { channel_id: this.channelId })
    return data?.members?.map(({ rtc_user_id, username, avatar_url: avatarUrl }) => {
      return { rtcUserId: Number(rtc_user_id), username, avatarUrl }
    })
  }

  /** Nobody is among them but the assistant, and perhaps the user. Without an answer nobody knows. */
  hasNoOtherMembers(members: readonly { rtcUserId: number }[] | undefined): boolean {
    return members?.every(({ rtcUserId }) => [assistantRtcId, this.rtcUserId].includes(rtcUserId)) ?? false
  }

  /** For everybody in the call. */
  async cancelCall(): Promise<void> {
    await Promise.all([
      this.logOperation('cancelled'),
      ask(stopTranscription, { channel_id: this.channelId }),
    ])
  }

  /** True also when nobody needs it any more. */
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
