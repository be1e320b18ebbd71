import { computed, makeObservable, observable, runInAction } from 'mobx'
import { ask } from '../core/api/ask'
import { eventBus } from '../core/EventBus'
import { AgoraMessageEvent } from '../core/events/AgoraMessageEvent'
import { RtcEvent } from '../core/events/RtcEvent'
import { locator } from '../core/ServiceLocator'
import { getChannelStatus } from '../model/call/rtcEndpoints'
import type { GroupId, ImGroupId } from '../model/group/ids'
import { appLifecycle } from '../platform/lifecycle/appLifecycle'
import type { VoiceCall } from './call/VoiceCall'
import { RtcLogic } from './RtcLogic'

/** In ms. The group isn't notified when members join or leave a call. */
const pollInterval = 5000

/** The status of a group's call, for the group's open chat. */
export class GroupCallStatus {
  /** Includes the assistant. */
  memberCount = 0
  private groupId: GroupId | undefined
  private disposers: (() => void)[] = []
  private pollTimer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly imGroupId: ImGroupId,
    private readonly calls = locator.find(RtcLogic),
  ) {
    makeObservable(this, { memberCount: observable, joinedCall: computed, canJoin: computed })
  }

  /** The group's call, if the user is in it. */
  get joinedCall(): VoiceCall | undefined {
    const { call } = this.calls
    return call?.origin.group.imGroupId === this.imGroupId ? call : undefined
  }

  get canJoin(): boolean {
    return this.memberCount > 1 && !this.joinedCall
  }

  /** Refreshes now, whenever a call starts or ends, and regularly while others are in a call. */
  startPolling(groupId: GroupId): void {
    this.stopPolling()
    this.groupId = groupId
    this.disposers = [
      eventBus.on(AgoraMessageEvent, ({ message: { body, conversationId } }) => {
        if (conversationId === this.imGroupId && body.event.startsWith('rtc_')) void this.refresh()
      }),
      eventBus.on(RtcEvent, () => void this.refresh()),
      appLifecycle.observe((state) => state === 'resumed' && void this.refresh()),
    ]
    // Also schedules the next poll.
    void this.refresh()
  }

  stopPolling(): void {
    for (const dispose of this.disposers.splice(0)) dispose()
    clearTimeout(this.pollTimer)
  }

  private async refresh(): Promise<void> {
    clearTimeout(this.pollTimer)
    const { data } = await ask(getChannelStatus, { channel_id: this.groupId ?? '' })
    // Keep the previous count if the request fails.
    if (data) {
      runInAction(() => {
        this.memberCount = data.members?.length ?? 0
      })
    }
    const isPolling = this.disposers.length > 0
    const isCallOfOthers = this.memberCount > 0 && !this.joinedCall
    // An event may have triggered another refresh in the meantime.
    clearTimeout(this.pollTimer)
    if (isPolling && isCallOfOthers && appLifecycle.state === 'resumed')
      this.pollTimer = setTimeout(() => void this.refresh(), pollInterval)
  }
}
