import { computed, makeObservable, observable, runInAction } from 'mobx'
import { ask } from '../core/api/ask'
import { eventBus } from '../core/EventBus'
import { AgoraMessageEvent } from '../core/events/AgoraMessageEvent'
import { RtcEvent } from '../core/events/RtcEvent'
import { locator } from '../core/ServiceLocator'
import { getChannelStatus } from '../model/call/rtcCalls'
import type { GroupId, ImGroupId } from '../model/group/ids'
import { appLifecycle } from '../platform/lifecycle/appLifecycle'
import type { VoiceCall } from './call/VoiceCall'
import { RtcLogic } from './RtcLogic'

/** While people talk, they come and go without a word to the group. */
const pulse = 5000

/** The call of one group, as its open conversation shows it. */
export class GroupVoice {
  /** So many are in it; the assistant counts. */
  memberCount = 0
  private groupId: GroupId | undefined
  private endings: (() => void)[] = []
  private next: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly imGroupId: ImGroupId,
    private readonly calls = locator.find(RtcLogic),
  ) {
    makeObservable(this, { memberCount: observable, call: computed, canJoin: computed })
  }

  /** The user is in it. */
  get call(): VoiceCall | undefined {
    const { call } = this.calls
    return call?.origin.group.imGroupId === this.imGroupId ? call : undefined
  }

  get canJoin(): boolean {
    return this.memberCount > 1 && !this.call
  }

  /** Looks now, and whenever a call has begun or ended. */
  open(groupId: GroupId): void {
    this.close()
    this.groupId = groupId
    this.endings = [
      eventBus.on(AgoraMessageEvent, ({ message: { body, conversationId } }) => {
        if (conversationId === this.imGroupId && body.event.startsWith('rtc_')) void this.look()
      }),
      eventBus.on(RtcEvent, () => void this.look()),
      appLifecycle.observe((state) => state === 'resumed' && void this.look()),
    ]
    void this.look()
  }

  close(): void {
    for (const end of this.endings.splice(0)) end()
    clearTimeout(this.next)
  }

  private async look(): Promise<void> {
    clearTimeout(this.next)
    const { answer } = await ask(getChannelStatus, { channel_id: this.groupId ?? '' })
    // Without an answer nothing is known to have changed.
    if (answer) {
      runInAction(() => {
        this.memberCount = answer.members?.length ?? 0
      })
    }
    const isOpen = this.endings.length > 0
    clearTimeout(this.next)
    if (isOpen && this.memberCount > 0 && !this.call && appLifecycle.state === 'resumed')
      this.next = setTimeout(() => void this.look(), pulse)
  }
}
