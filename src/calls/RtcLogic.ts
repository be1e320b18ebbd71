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
import { sessionLifecycle } from '../core/SessionLifecycle'
import { AgoraLogic } from '../im/AgoraLogic'
import { fetchGroupId } from '../im/loadMembers'
import { S } from '../l10n/S'
import { CallSignal, parseCallSignal, type RtcMessageModel } from '../model/call/RtcMessageModel'
import { getChannelStatus } from '../model/call/rtcEndpoints'
import { assistantRtcId } from '../model/call/rtcUsers'
import type { GroupChat } from '../model/group/GroupChat'
import type { ImGroupId } from '../model/group/ids'
import { getFeatureAccess } from '../model/person/ownEndpoints'
import type { ImMessage } from '../platform/im/ImClient'
import { unlockSpeechInTapHandler } from '../platform/speech/unlockSpeechInTapHandler'
import { vibration } from '../platform/vibration/vibration'
import type { VoiceCall } from './call/VoiceCall'
import type { IncomingCall } from './invitation/IncomingCall'
import { callPage } from './pages'
import { showCallNotifications } from './showCallNotifications'
import { storedRingingCall } from './storedRingingCall'

/**
 * Lazy-loads the code for calls, which most sessions don't need, and preloads the call's page so that it opens at once.
 */
const loadCallCode = () => {
  callPage.preload()
  return import('./lazyCallModules')
}

/** How long an incoming call rings, in ms. */
const ringTimeout = 30_000

/** Sent to the app's other tabs: the group whose call no longer rings, or whose call the user is joining. */
type TabMessage = ImGroupId | { joinedGroupId: ImGroupId }

/** The user's voice calls: the active one and the incoming one. */
export class RtcLogic {
  /** Feature flags of the account. Undefined until they have been loaded. */
  features: ReadonlySet<string> | undefined
  call: VoiceCall | undefined
  incomingCall: IncomingCall | undefined

  /** The group of an incoming call that is still being prepared. */
  private pendingIncomingGroupId: ImGroupId | undefined
  private disposers: (() => void)[] = []
  private isLoadingFeatures = false
  /**
   * The app's other tabs ring as well, until the user answers or declines in one of them. Joining a call ends calls of
   * other groups there, because each would hear what the user says in the other.
   */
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
    this.otherTabs.onmessage = ({ data }: MessageEvent<TabMessage>) => {
      if (typeof data === 'string') this.stopRinging(data)
      // The back end moves the user's call of the same group to the other tab.
      else if (!this.isInCallOf(data.joinedGroupId)) void this.call?.hangUp()
    }
  }

  onReady(): void {
    void this.getFeatureAccess()
    const { signal, until = 0 } = storedRingingCall.read() ?? {}
    if (until > Date.now() && isTargetingUser(signal)) void this.showIncomingCall(signal, until)
  }

  onClose(): void {
    for (const dispose of this.disposers) dispose()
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

  /** False if another page is above the call's page, for example after tapping a notification. */
  get isCallPageVisible(): boolean {
    return navigator.page?.name === callPage.name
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

  /** Calls these members of the group. Without `targets`, joins the group's current call. */
  async startOrJoinCall(group: GroupChat, targets?: readonly string[]): Promise<void> {
    unlockSpeechInTapHandler()
    const page = navigator.top
    const modules = await LoadingUtil.showWhile(loadCallCode()).catch(() => undefined)
    // The user has gone back meanwhile.
    if (navigator.top !== page) return
    if (!modules) {
      return showFailToast(S.current.voiceCallCreationFailedPossiblyDueToNetworkInstabilityPleaseTryAgain)
    }
    // The second tap of a double tap.
    if (this.isInCallOf(group.imGroupId)) return this.showCallPage()
    // Another member may be calling the user from this group at the same time.
    this.stopRinging(group.imGroupId)
    await this.switchToCall(new modules.VoiceCall({ group, ...(targets && { targets }) }))
  }

  /** Opens the page of the active call. */
  showCallPage(): void {
    if (!this.call || this.isCallPageVisible) return
    callPage.close()
    void callPage.open({ call: this.call })
  }

  /** Checks every incoming message for signals by members who start or end a call. */
  addRtcMessageListener(message: ImMessage): void {
    const { event } = message.body
    const signal = event.startsWith('rtc_') ? parseCallSignal(message) : undefined
    // A cancellation means that all members have left before the user answered.
    if (event === CallSignal.cancel && signal) this.stopRinging(signal.thirdId)
    if (event === CallSignal.invite && isTargetingUser(signal)) void this.showIncomingCall(signal)
  }

  private isInCallOf(imGroupId: ImGroupId): boolean {
    return this.call?.origin.group.imGroupId === imGroupId
  }

  /** Joins the call and opens its page. Asks the user to end the active call first, because only one is possible. */
  private async switchToCall(call: VoiceCall): Promise<void> {
    if (this.call) {
      const { switchCallDialog } = await loadCallCode()
      const isConfirmed = await switchCallDialog.open()
      if (!isConfirmed || call.hasUserLeft) return call.leave()
      void this.call?.hangUp()
    }
    this.otherTabs.postMessage({ joinedGroupId: call.origin.group.imGroupId })
    runInAction(() => {
      this.call = call
    })
    const stopInterceptingExit = navigator.interceptExit(() => this.showCallPage())
    when(
      () => call.hasUserLeft,
      () => {
        stopInterceptingExit()
        this.handleUserLeft(call)
      },
    )
    this.showCallPage()
    await call.join()
  }

  private handleUserLeft(call: VoiceCall): void {
    if (this.call !== call) return
    callPage.close()
    runInAction(() => {
      this.call = undefined
    })
    void this.getFeatureAccess()
    when(
      () => call.state === 'over',
      () => eventBus.fire(new RtcEvent()),
    )
  }

  /** `until` is set for a call that was already ringing before the app was restarted. */
  private async showIncomingCall(signal: RtcMessageModel, until?: number): Promise<void> {
    const { thirdId: imGroupId, groupName = '', userName: name = '', avatarUrl = '' } = signal
    const isAnotherCallRinging = Boolean(this.incomingCall || this.pendingIncomingGroupId)
    if (!imGroupId || isAnotherCallRinging || this.isInCallOf(imGroupId)) return
    this.pendingIncomingGroupId = imGroupId
    const group = locator.find(AgoraLogic).getGroup(imGroupId)
    const isStillActive = until === undefined || (await hasOtherParticipants(group))
    const modules = await loadCallCode().catch(() => undefined)
    if (this.pendingIncomingGroupId !== imGroupId) return
    this.pendingIncomingGroupId = undefined
    const endTime = until ?? Date.now() + ringTimeout
    const secondsLeft = Math.round((endTime - Date.now()) / 1000)
    if (!modules || !isStillActive || secondsLeft <= 0) return
    storedRingingCall.save(signal, endTime)
    const call = new modules.VoiceCall({ group, inviter: { name, avatarUrl } })
    const incomingCall = new modules.IncomingCall(call, secondsLeft, {
      onAnswer: () => {
        unlockSpeechInTapHandler()
        void this.switchToCall(call)
      },
      isInAnotherCall: () => this.call !== undefined,
    })
    runInAction(() => {
      group.name ||= groupName
      this.incomingCall = incomingCall
    })
    when(
      () => call.state !== 'ringing',
      () => {
        storedRingingCall.clear()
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

/** Returns whether others are in the group's call, and the user hasn't joined it on another device. */
async function hasOtherParticipants(group: GroupChat): Promise<boolean> {
  const { data } = await ask(getChannelStatus, { channel_id: await fetchGroupId(group) })
  const participants = (data?.members ?? []).filter(
    ({ rtc_user_id }) => rtc_user_id !== String(assistantRtcId),
  )
  return participants.length > 0 && !participants.some(({ user_id }) => user_id === currentUserId())
}

sessionLifecycle.removeOnSignOut(RtcLogic)
