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
import { groupIdOf } from '../im/loadGroup'
import { S } from '../l10n/S'
import { type RtcMessageModel, RtcSignal, readRtcSignal } from '../model/call/RtcMessageModel'
import { getChannelStatus } from '../model/call/rtcCalls'
import { assistantRtcId } from '../model/call/rtcUsers'
import type { GroupChat } from '../model/group/GroupChat'
import type { ImGroupId } from '../model/group/ids'
import { getFeatureAccess } from '../model/person/ownCalls'
import type { ImMessage } from '../platform/im/ImClient'
import { allowSpeaking } from '../platform/speech/allowSpeaking'
import { vibration } from '../platform/vibration/vibration'
import type { VoiceCall } from './call/VoiceCall'
import type { Invitation } from './invitation/Invitation'
import { notifyOfCalls } from './notifyOfCalls'
import { groupChatRoomPage } from './pages'
import { ringingCall } from './ringingCall'

/** Comes with the first call: most people open the app without one. The room's page has it then, and opens at once. */
const loadCode = () => {
  groupChatRoomPage.preload()
  return import('./callCode')
}

/** In milliseconds. */
const ringingTime = 30_000

/** The voice calls of the user's groups: the one that the user is in, and the one that rings. */
export class RtcLogic {
  /** What the account may use; undefined until the back end has said so. */
  features: ReadonlySet<string> | undefined
  call: VoiceCall | undefined
  invitation: Invitation | undefined

  /** The group that is about to ring, while the code for it comes. */
  private invitingGroup: ImGroupId | undefined
  private endings: (() => void)[] = []
  private isAsking = false
  /** The app's other tabs ring too, until the user has decided in one of them. */
  private readonly otherTabs = new BroadcastChannel('zorvi.calls')

  constructor() {
    makeObservable(this, {
      features: observableRef,
      audioChatEnabled: computed,
      call: observableRef,
      invitation: observableRef,
      inCall: computed,
    })
  }

  onInit(): void {
    this.endings = [
      eventBus.on(AgoraMessageEvent, ({ message }) => this.addRtcMessageListener(message)),
      notifyOfCalls(this),
    ]
    this.otherTabs.onmessage = ({ data }: MessageEvent<ImGroupId>) => this.stopRinging(data)
  }

  onReady(): void {
    void this.getFeatureAccess()
    const { signal, until = 0 } = ringingCall.read() ?? {}
    if (until > Date.now() && isForUser(signal)) void this.ring(signal, until)
  }

  onClose(): void {
    for (const end of this.endings) end()
    this.invitation?.end()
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
  get isRoomInSight(): boolean {
    return navigator.page?.name === groupChatRoomPage.name
  }

  async getFeatureAccess(): Promise<void> {
    if (this.isAsking) return
    this.isAsking = true
    const { answer } = await ask(getFeatureAccess, {})
    this.isAsking = false
    if (!answer) return
    runInAction(() => {
      this.features = new Set(answer.features?.flatMap(({ feature_code }) => feature_code ?? []))
    })
  }

  /** Calls these members of the group; without any, joins the call that is going on there. */
  async enter(group: GroupChat, targets?: readonly string[]): Promise<void> {
    allowSpeaking()
    const page = navigator.top
    const code = await LoadingUtil.during(loadCode()).catch(() => undefined)
    // Whoever has gone back meanwhile calls nobody.
    if (navigator.top !== page) return
    if (!code) {
      return showFailToast(S.current.voiceCallCreationFailedPossiblyDueToNetworkInstabilityPleaseTryAgain)
    }
    // The second of two taps.
    if (this.isIn(group.imGroupId)) return this.showRoom()
    // Its members may be calling the user at this moment.
    this.stopRinging(group.imGroupId)
    await this.open(new code.VoiceCall({ group, ...(targets && { targets }) }))
  }

  /** Shows the call that the user is in. */
  showRoom(): void {
    if (!this.call || this.isRoomInSight) return
    groupChatRoomPage.close()
    void groupChatRoomPage.open({ call: this.call })
  }

  /** For every message that arrives: the members of a call tell the group what happens. */
  addRtcMessageListener(message: ImMessage): void {
    const { event } = message.body
    const signal = event.startsWith('rtc_') ? readRtcSignal(message) : undefined
    // The last one has left before the user has answered.
    if (event === RtcSignal.cancel && signal) this.stopRinging(signal.thirdId)
    if (event === RtcSignal.invite && isForUser(signal)) void this.ring(signal)
  }

  private isIn(imGroupId: ImGroupId): boolean {
    return this.call?.origin.group.imGroupId === imGroupId
  }

  /** There is one call at a time; the user decides which. */
  private async open(call: VoiceCall): Promise<void> {
    if (this.call) {
      const { hangUpDialog } = await loadCode()
      const isAnswered = await hangUpDialog.open()
      if (!isAnswered || call.isOver) return call.leave()
      void this.call?.hangUp()
    }
    runInAction(() => {
      this.call = call
    })
    const letLeave = navigator.hold(() => this.showRoom())
    when(
      () => call.isOver,
      () => {
        letLeave()
        this.ended(call)
      },
    )
    this.showRoom()
    await call.join()
  }

  private ended(call: VoiceCall): void {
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
  private async ring(signal: RtcMessageModel, until?: number): Promise<void> {
    const { thirdId: imGroupId, groupName = '', userName: name = '', avatarUrl = '' } = signal
    // One call rings at a time; who comes second isn't heard.
    if (!imGroupId || this.invitation || this.invitingGroup || this.isIn(imGroupId)) return
    this.invitingGroup = imGroupId
    const group = locator.find(AgoraLogic).groupOf(imGroupId)
    const isWaiting = until === undefined || (await areOthersIn(group))
    const code = await loadCode().catch(() => undefined)
    if (this.invitingGroup !== imGroupId) return
    this.invitingGroup = undefined
    const end = until ?? Date.now() + ringingTime
    const secondsLeft = Math.round((end - Date.now()) / 1000)
    if (!code || !isWaiting || secondsLeft <= 0) return
    ringingCall.note(signal, end)
    const call = new code.VoiceCall({ group, inviter: { name, avatarUrl } })
    const invitation = new code.Invitation(call, secondsLeft, {
      answers: () => {
        allowSpeaking()
        void this.open(call)
      },
      isBusy: () => this.call !== undefined,
    })
    runInAction(() => {
      group.name ||= groupName
      this.invitation = invitation
    })
    when(
      () => call.state !== 'ringing',
      () => {
        ringingCall.forget()
        this.otherTabs.postMessage(imGroupId)
        runInAction(() => {
          this.invitation = undefined
        })
      },
    )
    vibration.vibrate(40)
  }

  private stopRinging(imGroupId: ImGroupId | undefined): void {
    if (this.invitingGroup === imGroupId) this.invitingGroup = undefined
    if (this.invitation?.call.origin.group.imGroupId === imGroupId) this.invitation?.end()
  }
}

const isForUser = (signal: RtcMessageModel | undefined): signal is RtcMessageModel =>
  signal?.targets?.includes(currentUserId()) ?? false

/** People are in the group's call, and the user isn't: not on another phone either. */
async function areOthersIn(group: GroupChat): Promise<boolean> {
  const { answer } = await ask(getChannelStatus, { channel_id: await groupIdOf(group) })
  const people = (answer?.members ?? []).filter(({ rtc_user_id }) => rtc_user_id !== String(assistantRtcId))
  return people.length > 0 && !people.some(({ user_id }) => user_id === currentUserId())
}

session.owns(RtcLogic)
