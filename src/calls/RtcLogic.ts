import { computed, makeObservable, observableRef, runInAction, when } from 'mobx'
import { ask } from '../core/api/ask'
import { currentUserId } from '../core/currentUserId'
import { eventBus } from '../core/EventBus'
import { AgoraMessageEvent } from '../core/events/AgoraMessageEvent'
import { RtcEvent } from '../core/events/RtcEvent'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast } from '../core/feedback/toastUtil'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { AgoraLogic } from '../im/AgoraLogic'
import { fetchGroupId } from '../im/loadGroup'
import { S } from '../l10n/S'
import { parseRtcSignal, type RtcMessageModel, RtcSignal } from '../model/call/RtcMessageModel'
import { getChannelStatus } from '../model/call/rtcCalls'
import { assistantRtcId } from '../model/call/rtcUsers'
import type { GroupChat } from '../model/group/GroupChat'
import type { ImGroupId } from '../model/group/ids'
import { getFeatureAccess } from '../model/person/ownCalls'
import type { ImMessage } from '../platform/im/ImClient'
import { unlockSpeechSynthesis } from '../platform/speech/unlockSpeechSynthesis'
import { vibration } from '../platform/vibration/vibration'
import type { VoiceCall } from './call/VoiceCall'
import type { IncomingCall } from './invitation/IncomingCall'
import { groupChatRoomPage } from './pages'
import { ringingCall } from './ringingCall'
import { showCallNotifications } from './showCallNotifications'

/** Comes with the first call: most people open the app without one. The room's page has it then, and opens at once. */
const loadCallCode = () => {
  groupChatRoomPage.preload()
  return import('./lazyCallModules')
}

/** In milliseconds. */
const ringTimeout = 30_000

/** The voice calls of the user's groups: the one that the user is in, and the one that rings. */
export class RtcLogic {
  /** What the account may use; undefined until the back end has said so. */
  features: ReadonlySet<string> | undefined
  call: VoiceCall | undefined
  incomingCall: IncomingCall | undefined

  /** The group that is about to ring, while the code for it comes. */
  private pendingIncomingGroupId: ImGroupId | undefined
  private disposers: (() => void)[] = []
  private isLoadingFeatures = false
  /** The app's other tabs ring too, until the user has decided in one of them. */
  private readonly otherTabs = new BroadcastChannel('zorvi.calls')

  constructor() {
    makeObservable(this, {
      features: observableRef,
      audioChatEnabled: computed,
      call: observableRef,
      incomingCall: observableRef,
      inCall: computed,
    })
  }

  onInit(): void {
    this.disposers = [
      eventBus.on(AgoraMessageEvent, ({ message }) => this.addRtcMessageListener(message)),
      showCallNotifications(this),
    ]
    this.otherTabs.onmessage = ({ data }: MessageEvent<ImGroupId>) => this.stopRinging(data)
  }

  onReady(): void {
    void this.getFeatureAccess()
    const { signal, until = 0 } = ringingCall.read() ?? {}
    if (until > Date.now() && isTargetingUser(signal)) void this.showIncomingCall(signal, until)
  }

  onClose(): void {
    for (const end of this.disposers) end()
    this.incomingCall?.end()
    void this.call?.leave()
    this.otherTabs.close()
  }

  get audioChatEnabled(): boolean {
    return this.features?.has('audio_chat') ?? false
  }

  get inCall(): boolean {
    return this.call?.state === 'in'
  }

  /** A notification may have led to another page above it. */
  get isRoomVisible(): boolean {
    return navigator.page?.name === groupChatRoomPage.name
  }

  async getFeatureAccess(): Promise<void> {
    if (this.isLoadingFeatures) return
    this.isLoadingFeatures = true
    const { data } = await ask(getFeatureAccess, {})
    this.isLoadingFeatures = false
    if (!data) return
    runInAction(() => {
      this.features = new Set(data.features?.flatMap(({ feature_code }) => feature_code ?? []))
    })
  }

  /** Calls these members of the group; without any, joins the call that is going on there. */
  async startOrJoinCall(group: GroupChat, targets?: readonly string[]): Promise<void> {
    unlockSpeechSynthesis()
    const page = navigator.top
    const code = await LoadingUtil.showWhile(loadCallCode()).catch(() => undefined)
    // Whoever has gone back meanwhile calls nobody.
    if (navigator.top !== page) return
    if (!code) {
      return showFailToast(S.current.voiceCallCreationFailedPossiblyDueToNetworkInstabilityPleaseTryAgain)
    }
    // The second of two taps.
    if (this.isInCallOf(group.imGroupId)) return this.showRoom()
    // Its members may be calling the user at this moment.
    this.stopRinging(group.imGroupId)
    await this.switchToCall(new code.VoiceCall({ group, ...(targets && { targets }) }))
  }

  /** Shows the call that the user is in. */
  showRoom(): void {
    if (!this.call || this.isRoomVisible) return
    groupChatRoomPage.close()
    void groupChatRoomPage.open({ call: this.call })
  }

  /** For every message that arrives: the members of a call tell the group what happens. */
  addRtcMessageListener(message: ImMessage): void {
    const { event } = message.body
    const signal = event.startsWith('rtc_') ? parseRtcSignal(message) : undefined
    // The last one has left before the user has answered.
    if (event === RtcSignal.cancel && signal) this.stopRinging(signal.thirdId)
    if (event === RtcSignal.invite && isTargetingUser(signal)) void this.showIncomingCall(signal)
  }

  private isInCallOf(imGroupId: ImGroupId): boolean {
    return this.call?.origin.group.imGroupId === imGroupId
  }

  /** There is one call at a time; the user decides which. */
  private async switchToCall(call: VoiceCall): Promise<void> {
    if (this.call) {
      const { hangUpDialog } = await loadCallCode()
      const isAnswered = await hangUpDialog.open()
      if (!isAnswered || call.isOver) return call.leave()
      void this.call?.hangUp()
    }
    runInAction(() => {
      this.call = call
    })
    const letLeave = navigator.interceptExit(() => this.showRoom())
    when(
      () => call.isOver,
      () => {
        letLeave()
        this.handleCallEnd(call)
      },
    )
    this.showRoom()
    await call.join()
  }

  private handleCallEnd(call: VoiceCall): void {
    if (this.call !== call) return
    groupChatRoomPage.close()
    runInAction(() => {
      this.call = undefined
    })
    void this.getFeatureAccess()
    when(
      () => call.state === 'over',
      () => eventBus.fire(new RtcEvent()),
    )
  }

  /** One that rang when the app was stopped rings on `until` its time is over, or the call. */
  private async showIncomingCall(signal: RtcMessageModel, until?: number): Promise<void> {
    const { thirdId: imGroupId, groupName = '', userName: name = '', avatarUrl = '' } = signal
    // One call rings at a time; who comes second isn't heard.
    if (!imGroupId || this.incomingCall || this.pendingIncomingGroupId || this.isInCallOf(imGroupId)) return
    this.pendingIncomingGroupId = imGroupId
    const group = locator.find(AgoraLogic).getGroup(imGroupId)
    const isWaiting = until === undefined || (await hasOtherParticipants(group))
    const code = await loadCallCode().catch(() => undefined)
    if (this.pendingIncomingGroupId !== imGroupId) return
    this.pendingIncomingGroupId = undefined
    const end = until ?? Date.now() + ringTimeout
    const secondsLeft = Math.round((end - Date.now()) / 1000)
    if (!code || !isWaiting || secondsLeft <= 0) return
    ringingCall.save(signal, end)
    const call = new code.VoiceCall({ group, inviter: { name, avatarUrl } })
    const invitation = new code.Invitation(call, secondsLeft, {
      onAnswer: () => {
        unlockSpeechSynthesis()
        void this.switchToCall(call)
      },
      isInAnotherCall: () => this.call !== undefined,
    })
    runInAction(() => {
      group.name ||= groupName
      this.incomingCall = invitation
    })
    when(
      () => call.state !== 'ringing',
      () => {
        ringingCall.clear()
        this.otherTabs.postMessage(imGroupId)
        runInAction(() => {
          this.incomingCall = undefined
        })
      },
    )
    vibration.vibrate(40)
  }

  private stopRinging(imGroupId: ImGroupId | undefined): void {
    if (this.pendingIncomingGroupId === imGroupId) this.pendingIncomingGroupId = undefined
    if (this.incomingCall?.call.origin.group.imGroupId === imGroupId) this.incomingCall?.end()
  }
}

const isTargetingUser = (signal: RtcMessageModel | undefined): signal is RtcMessageModel =>
  signal?.targets?.includes(currentUserId()) ?? false

/** People are in the group's call, and the user isn't: not on another phone either. */
async function hasOtherParticipants(group: GroupChat): Promise<boolean> {
  const { data } = await ask(getChannelStatus, { channel_id: await fetchGroupId(group) })
  const people = (data?.members ?? []).filter(({ rtc_user_id }) => rtc_user_id !== String(assistantRtcId))
  return people.length > 0 && !people.some(({ user_id }) => user_id === currentUserId())
}

session.removeOnSignOut(RtcLogic)
