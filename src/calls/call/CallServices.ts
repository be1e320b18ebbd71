import { ask } from '../../core/api/ask'
import { isDone } from '../../core/api/isDone'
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

const mostAttempts = 5
const pause = 5000

/** What the back end does for one call. It goes by the call's own ids, also when another one has begun. */
export class CallServices {
  private isOver = false

  constructor(
    readonly channelId: GroupId,
    readonly rtcUserId: number,
  ) {}

  /** False when the back end doesn't know of it. */
  async log(operation: keyof typeof RtcOperation): Promise<boolean> {
    const reply = await ask(logRtcOperation, {
      channel_id: this.channelId,
      rtc_user_id: String(this.rtcUserId),
      operation_type: RtcOperation[operation],
    })
    return isDone(reply)
  }

  /** Brings the assistant, and those who write along. Resolves to false when the user has had enough of trying. */
  async start(): Promise<boolean> {
    if (this.isOver) return true
    void ask(inviteZorvi, { channel_id: this.channelId })
    while (!this.isOver && !(await this.startTranscription())) {
      if ((await transcriptionFailedDialog.open()) === false) return false
    }
    return true
  }

  /** Nothing is started any more. */
  end(): void {
    this.isOver = true
    transcriptionFailedDialog.close()
  }

  /** Who is there; undefined when the back end doesn't say. */
  async members() {
    const { answer } = await ask(getChannelStatus, { channel_id: this.channelId })
    return answer?.members?.map(({ rtc_user_id, username, avatar_url: avatarUrl }) => {
      return { rtcUserId: Number(rtc_user_id), username, avatarUrl }
    })
  }

  /** Nobody is among them but the assistant, and perhaps the user. Without an answer nobody knows. */
  isDeserted(members: readonly { rtcUserId: number }[] | undefined): boolean {
    return members?.every(({ rtcUserId }) => [assistantRtcId, this.rtcUserId].includes(rtcUserId)) ?? false
  }

  /** For everybody in the call. */
  async callOff(): Promise<void> {
    await Promise.all([this.log('cancelled'), ask(stopTranscription, { channel_id: this.channelId })])
  }

  /** True also when nobody needs it any more. */
  private async startTranscription(): Promise<boolean> {
    for (let attempt = 1; !this.isOver; attempt++) {
      if (isDone(await ask(startTranscription, { channel_id: this.channelId }))) return true
      if (this.isOver) return true
      if (attempt === mostAttempts) return false
      await new Promise((resolve) => setTimeout(resolve, pause))
    }
    return true
  }
}
