import { action, computed, makeObservable, observable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { showFailToast, showInfoToast } from '../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'
import { generateRtcUserToken } from '../../model/call/rtcCalls'
import { assistantRtcId } from '../../model/call/rtcUsers'
import { decodeSubtitleMessage, type SubtitleWord } from '../../model/call/SubtitleMessage'
import type { GroupChat } from '../../model/group/GroupChat'
import { maxCallMembers } from '../../platform/rtc/protocol'
import type { DisconnectReason, VoiceChannel, VoiceService } from '../../platform/rtc/VoiceChannel'
import { voiceService } from '../../platform/rtc/voiceService'
import { serverClock } from '../../platform/serverClock'
import { speakAloud, stopSpeakingAloud } from '../../platform/speech/speakAloud'
import { withTimeout } from '../../platform/withTimeout'
import { AsrUtils } from './AsrUtils'
import { CallApi } from './CallApi'
import { CallMembers } from './CallMembers'
import type { Member } from './Member'
import { Subtitles } from './Subtitles'
import { sendRtcSignal } from './sendRtcSignal'

/** So long a call that is hung up waits for the last words to reach the conversation. */
const lastWordsTimeout = 2000

/** Where a call comes from. */
export interface CallOrigin {
  group: GroupChat
  /** The ids of those whom the user calls. */
  targets?: readonly string[]
  /** Who calls the user. */
  inviter?: { name: string; avatarUrl: string }
}

/**
 * One call, from the wish for it until it is over:
 *
 *     created → (ringing →) joining → in → leaving → over
 *
 * It may be left at any point, and never goes back. Whatever takes time looks afterwards whether the call is still
 * where it was.
 */
export class VoiceCall {
  state: 'created' | 'ringing' | 'joining' | 'in' | 'leaving' | 'over' = 'created'
  /** It is known who is there. */
  areMembersLoaded = false
  /** False while the way to the others is lost, and looked for. */
  isConnected = true
  isMuted = false
  areSubtitlesShown = false
  /** By the clock, which goes on while the app is out of sight. */
  startedAt = 0
  readonly members = new CallMembers()
  readonly subtitles = new Subtitles()

  private channel: VoiceChannel | undefined
  private api: CallApi | undefined
  /** The back end knows that the user has begun this call. */
  private isRegistered: Promise<boolean> | undefined
  /** The others, or another phone of the user, talk on: there is nothing to call off. */
  private continuesWithoutUser = false
  private readonly speechRecognition: AsrUtils

  constructor(
    readonly origin: CallOrigin,
    private readonly voice: VoiceService = voiceService,
  ) {
    this.speechRecognition = new AsrUtils(origin.group.imGroupId, () => this.channel)
    makeObservable<this, 'handleJoined'>(this, {
      state: observable,
      areMembersLoaded: observable,
      isConnected: observable,
      isMuted: observable,
      areSubtitlesShown: observable,
      startedAt: observable,
      isOver: computed,
      toggleSubtitles: action,
      handleJoined: action,
    })
  }

  /** Nobody can come back to it. */
  get isOver(): boolean {
    return this.state === 'leaving' || this.state === 'over'
  }

  startRinging(): void {
    if (this.state === 'created') this.updateState({ state: 'ringing' })
  }

  async join(): Promise<void> {
    if (this.state !== 'created' && this.state !== 'ringing') return
    this.updateState({ state: 'joining' })
    const { data } = await ask(generateRtcUserToken, { group_id: this.origin.group.imGroupId })
    if (!this.isInState('joining')) return
    if (!data) return this.endWithError()

    const { token, channel_id: channelId, rtc_user_id: userId } = data
    this.members.ownRtcUserId = userId
    this.api = new CallApi(channelId, userId)
    if (this.origin.targets) void this.registerCall()

    this.channel = this.voice.open(
      { token, channelId, userId },
      {
        memberJoined: (rtcUserId) => this.handleMemberJoined(rtcUserId),
        memberLeft: (rtcUserId) => this.members.remove(rtcUserId),
        speakersChanged: (rtcUserIds) => this.members.updateSpeaking(rtcUserIds),
        message: (bytes) => this.handleSubtitleMessage(bytes),
        connectionChanged: (isConnected) => this.updateState({ isConnected }),
        disconnected: (reason) => this.handleConnectionLoss(reason),
        microphoneChanged: (isOpen) => this.handleMicrophoneChange(isOpen),
      },
    )
    if (this.isMuted) void this.channel.setMuted(true)
    try {
      await this.channel.join()
    } catch (error) {
      // The channel has told, or the user has left.
      return inAppLogUtil.logInfo(String(error))
    }
    if (this.isInState('joining')) this.handleJoined()
  }

  /** As the user wishes. What they have just said still reaches the conversation. */
  hangUp(): Promise<void> {
    return this.leave(withTimeout(lastWordsTimeout, this.speechRecognition.flush()))
  }

  /**
   * From wherever it is. The microphone is closed when this returns; what follows is the back end's. It hears of the end
   * after the `lastWords`: these belong to the call.
   */
  async leave(lastWords?: Promise<void>): Promise<void> {
    if (this.isOver) return
    const { state, api } = this
    const isLast = !this.continuesWithoutUser && this.members.sortedMembers.length <= 2
    this.updateState({ state: 'leaving' })
    Object.assign(this.origin.group, { isInCall: false, ...(state === 'in' && { leftCallAt: Date.now() }) })
    this.speechRecognition.dispose()
    stopSpeakingAloud()
    this.members.dispose()
    this.channel?.leave(lastWords)
    api?.cancelStart()
    if (lastWords) await lastWords
    const isCalledOff =
      state === 'in'
        ? (await api?.logOperation('left')) && isLast
        : // Has rung nobody, but the assistant may be there; or others, who were talking before.
          (await this.isRegistered) && isLast && api!.hasNoOtherMembers(await api!.fetchMembers())
    // The user may have called the same group again.
    if (isCalledOff && !this.origin.group.isInCall) {
      await Promise.all([
        sendRtcSignal('cancel', this.origin.group.imGroupId, { channelId: api!.channelId }),
        api!.cancelCall(),
      ])
    }
    this.updateState({ state: 'over' })
  }

  async toggleMicrophone(): Promise<void> {
    const isMuted = !this.isMuted
    this.updateState({ isMuted })
    if (isMuted) this.speechRecognition.stop()
    const isDone = await this.channel?.setMuted(isMuted)
    if (isDone && !this.isOver && !this.isMuted) this.speechRecognition.start()
  }

  toggleSubtitles(): void {
    this.areSubtitlesShown = !this.areSubtitlesShown
  }

  private handleJoined(): void {
    const { username, avatarUrl } = locator.find(StorageService).getUserInfoData()
    const { group, targets } = this.origin
    this.state = 'in'
    this.startedAt = serverClock.now()
    group.isInCall = true
    this.members.add(this.members.ownRtcUserId, { username, avatarUrl })
    void this.api!.logOperation('joined')
    void this.loadMemberNames()
    if (!targets) return
    void sendRtcSignal('invite', group.imGroupId, {
      channelId: '',
      groupName: group.name,
      targets: [...targets],
    })
  }

  /** Its end, when the user hasn't asked for it. */
  private endWithError(isFull = false): void {
    if (isFull) showFailToast(S.current.voiceCallIsFull(maxCallMembers))
    else if (this.state === 'in') showFailToast(S.current.networkConnectionLost)
    else showFailToast(S.current.voiceCallCreationFailedPossiblyDueToNetworkInstabilityPleaseTryAgain)
    void this.leave()
  }

  private handleConnectionLoss(reason: DisconnectReason): void {
    this.continuesWithoutUser = reason !== 'unreachable'
    if (reason === 'sentAway' && this.state === 'in') void this.leave()
    else this.endWithError(reason === 'full')
  }

  private handleMemberJoined(rtcUserId: number): void {
    const { assistantName: username, assistantAvatar: avatarUrl } = this.origin.group
    this.members.add(rtcUserId, rtcUserId === assistantRtcId ? { username, avatarUrl } : undefined)
    if (this.areMembersLoaded) this.members.fetchNames()
  }

  /** Who comes into a call finds others there, whoever begins one is the first, and who answers may be too late. */
  private async loadMemberNames(): Promise<void> {
    const { inviter, targets } = this.origin
    if (!targets) {
      const services = this.api!
      const members = await services.fetchMembers()
      for (const { rtcUserId, ...person } of members ?? []) this.members.setProfile(rtcUserId, person)
      // The voice service may know of somebody of whom the back end hasn't heard yet.
      const isDeserted = services.hasNoOtherMembers(members && [...members, ...this.members.sortedMembers])
      // Whoever comes back to their own call, in another window or after a crash, may be its only one.
      if (inviter && isDeserted && this.isInState('in')) {
        showInfoToast(S.current.voiceCallEnded)
        return this.leave()
      }
    }
    this.updateState({ areMembersLoaded: true })
    this.members.fetchNames()
  }

  private async registerCall(): Promise<void> {
    this.isRegistered = this.api!.logOperation('created')
    const isContent = !(await this.isRegistered) || (await this.api!.startAssistantAndTranscription())
    if (!isContent) await this.hangUp()
  }

  /** Without one the user hears the others all the same. */
  private handleMicrophoneChange(isOpen: boolean): void {
    if (!isOpen) {
      this.updateState({ isMuted: true })
      // It may be found again, but speaks only when the user wants it to.
      void this.channel?.setMuted(true)
      this.speechRecognition.stop()
      showFailToast(S.current.weNeedAccessToYourMicrophoneForVoiceInteraction)
    } else if (!this.isMuted) {
      this.speechRecognition.start()
    }
  }

  private handleSubtitleMessage(bytes: Uint8Array): void {
    const { uid, words, culture } = decodeSubtitleMessage(bytes)
    const speaker = this.members.find(uid)
    if (!speaker) return
    for (const word of words) {
      this.subtitles.updateLine(speaker, word, this.members.sortedMembers.length)
      if (uid === assistantRtcId) void this.speakAsAssistant(speaker, word, culture)
    }
  }

  /** The assistant has no voice but the phone's. */
  private async speakAsAssistant(
    assistant: Member,
    { text, isFinal }: SubtitleWord,
    language: string,
  ): Promise<void> {
    runInAction(() => {
      assistant.isSpeaking = true
    })
    if (!isFinal) return
    await speakAloud(text, language, (isOver) => void this.speechRecognition.pauseUntil(isOver))
    runInAction(() => {
      assistant.isSpeaking = false
    })
  }

  /** Asked after everything that takes time. */
  private isInState(state: VoiceCall['state']): boolean {
    return this.state === state
  }

  private updateState(
    change: Partial<Pick<VoiceCall, 'state' | 'areMembersLoaded' | 'isConnected' | 'isMuted'>>,
  ): void {
    runInAction(() => Object.assign(this, change))
  }
}
