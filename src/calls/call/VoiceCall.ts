import { action, computed, makeObservable, observable, reaction, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { showFailToast, showInfoToast } from '../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'
import { getCallToken } from '../../model/call/rtcEndpoints'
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
import { sendCallSignal } from './sendCallSignal'

/** How long hanging up waits for the user's last words to reach the chat, in ms. */
const lastWordsTimeout = 2000
/** How long the user stays in the call after all others have left, in ms. Longer than a reconnect takes. */
const abandonedCallTimeout = 60_000

/** With `targets`, the user has started the call. With `inviter`, the user was called. Without either, they join it. */
export interface CallOrigin {
  group: GroupChat
  /** Ids of the members that the user calls. */
  targets?: readonly string[]
  inviter?: { name: string; avatarUrl: string }
}

/**
 * A call as a state machine:
 *
 *     created → (ringing →) joining → in → leaving → over
 *
 * The user can leave at any point, and the state never goes back. After anything asynchronous, check that the state is
 * still the same.
 */
export class VoiceCall {
  state: 'created' | 'ringing' | 'joining' | 'in' | 'leaving' | 'over' = 'created'
  areMembersLoaded = false
  /** False while reconnecting, or if the user can't reach any of the other members. */
  isConnected = true
  isMuted = false
  areSubtitlesShown = false
  /** A timestamp by the back end's clock, because timers pause while the app is in the background. */
  startedAt = 0
  readonly members = new CallMembers()
  readonly subtitles = new Subtitles()

  private channel: VoiceChannel | undefined
  private api: CallApi | undefined
  /** Resolves to whether the back end has logged that the user started this call. */
  private isRegistered: Promise<boolean> | undefined
  /** Others, or another device of the user, are still in the call, so leaving must not cancel it. */
  private continuesWithoutUser = false
  private abandonedCallTimer: ReturnType<typeof setTimeout> | undefined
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
      hasUserLeft: computed,
      toggleSubtitles: action,
      handleJoined: action,
    })
  }

  /** True as soon as the user starts to leave. */
  get hasUserLeft(): boolean {
    return this.state === 'leaving' || this.state === 'over'
  }

  startRinging(): void {
    if (this.state === 'created') this.updateState({ state: 'ringing' })
  }

  async join(): Promise<void> {
    if (this.state !== 'created' && this.state !== 'ringing') return
    this.updateState({ state: 'joining' })
    const { data } = await ask(getCallToken, { group_id: this.origin.group.imGroupId })
    if (!this.isInState('joining')) return
    if (!data) return this.endWithError()

    const { token, channel_id: channelId, rtc_user_id: userId } = data
    this.members.ownRtcUserId = userId
    this.api = new CallApi(channelId, userId)
    if (this.origin.targets) void this.registerCall()
    this.leaveWhenAbandoned(this.api)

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
      // Already handled by `disconnected`, or the user has left.
      return inAppLogUtil.logInfo(String(error))
    }
    if (this.isInState('joining')) this.handleJoined()
  }

  /** Leaves the call after sending the user's last words to the chat. */
  hangUp(): Promise<void> {
    return this.leave(withTimeout(lastWordsTimeout, this.speechRecognition.sendRecognizedSpeech()))
  }

  /**
   * Leaves from any state. Closes the microphone immediately, but tells the back end only after the `lastWords` have
   * been sent, because they belong to the call.
   */
  async leave(lastWords?: Promise<void>): Promise<void> {
    if (this.hasUserLeft) return
    const { state, api } = this
    // Only the user and the assistant are left.
    const isLastMember = !this.continuesWithoutUser && this.members.sortedMembers.length <= 2
    this.updateState({ state: 'leaving' })
    Object.assign(this.origin.group, { isInCall: false, ...(state === 'in' && { leftCallAt: Date.now() }) })
    this.speechRecognition.dispose()
    stopSpeakingAloud()
    this.members.dispose()
    clearTimeout(this.abandonedCallTimer)
    this.channel?.leave(lastWords)
    api?.cancelTranscriptionStart()
    if (lastWords) await lastWords
    let shouldCancel = false
    if (state === 'in') {
      const isLogged = await api?.logOperation('left')
      shouldCancel = isLogged === true && isLastMember
    } else if ((await this.isRegistered) && isLastMember) {
      // Not joined yet, so nobody has been called. Cancel only if no others were in the call before.
      shouldCancel = api!.hasNoOtherMembers(await api!.fetchMembers())
    }
    // The user may have called the same group again.
    if (shouldCancel && !this.origin.group.isInCall) {
      await Promise.all([
        sendCallSignal('cancel', this.origin.group.imGroupId, { channelId: api!.channelId }),
        api!.endCallForAll(),
      ])
    }
    this.updateState({ state: 'over' })
  }

  async toggleMicrophone(): Promise<void> {
    const isMuted = !this.isMuted
    this.updateState({ isMuted })
    if (isMuted) this.speechRecognition.stop()
    const isDone = await this.channel?.setMuted(isMuted)
    if (isDone) this.startSpeechRecognition()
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
    this.startSpeechRecognition()
    if (!targets) return
    void sendCallSignal('invite', group.imGroupId, {
      channelId: '',
      groupName: group.name,
      targets: [...targets],
    })
  }

  /** Leaves the call and shows why. */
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
    if (this.areMembersLoaded) this.members.fetchMissingNames()
  }

  /**
   * Loads the members' names, unless the user has started the call. Leaves if the others have left before the user
   * answered.
   */
  private async loadMemberNames(): Promise<void> {
    const { inviter, targets } = this.origin
    if (!targets) {
      const api = this.api!
      const members = await api.fetchMembers()
      for (const { rtcUserId, ...profile } of members ?? []) this.members.setProfile(rtcUserId, profile)
      // The voice service may know about members that the back end doesn't know yet.
      const hasNobodyElse = api.hasNoOtherMembers(members && [...members, ...this.members.sortedMembers])
      // Without an inviter, the user may be alone after rejoining their own call from another window or after a crash.
      if (inviter && hasNobodyElse && this.isInState('in')) return this.leaveEndedCall()
    }
    this.updateState({ areMembersLoaded: true })
    this.members.fetchMissingNames()
  }

  /**
   * Leaves soon after the last other member, because the user may not notice that the microphone is still on. While
   * nobody else has joined yet, the user can wait, or talk to the assistant.
   */
  private leaveWhenAbandoned(api: CallApi): void {
    reaction(
      () => api.hasNoOtherMembers(this.members.sortedMembers),
      (isAlone) => {
        clearTimeout(this.abandonedCallTimer)
        if (isAlone)
          this.abandonedCallTimer = setTimeout(() => void this.leaveEndedCall(), abandonedCallTimeout)
      },
    )
  }

  private async leaveEndedCall(): Promise<void> {
    if (this.hasUserLeft) return
    showInfoToast(S.current.voiceCallEnded)
    await this.leave()
  }

  /** Logs the start of the call and adds the assistant. Hangs up if the user doesn't want a call without subtitles. */
  private async registerCall(): Promise<void> {
    this.isRegistered = this.api!.logOperation('created')
    if (!(await this.isRegistered)) return
    const shouldStay = await this.api!.startAssistantAndTranscription()
    if (!shouldStay) await this.hangUp()
  }

  /** Without a microphone, the user can still listen. */
  private handleMicrophoneChange(isOpen: boolean): void {
    if (!isOpen) {
      this.updateState({ isMuted: true })
      // If the microphone comes back, it stays muted until the user unmutes it.
      void this.channel?.setMuted(true)
      this.speechRecognition.stop()
      showFailToast(S.current.weNeedAccessToYourMicrophoneForVoiceInteraction)
    } else {
      this.startSpeechRecognition()
    }
  }

  /**
   * Called when the user joins, opens the microphone or unmutes it, because recognition needs all three: what is said
   * before joining must not appear in the group's chat.
   */
  private startSpeechRecognition(): void {
    if (this.isInState('in') && this.channel?.microphone && !this.isMuted) this.speechRecognition.start()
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

  /** The assistant sends no audio, so the phone reads its subtitles aloud. */
  private async speakAsAssistant(
    assistant: Member,
    { text, isFinal }: SubtitleWord,
    language: string,
  ): Promise<void> {
    runInAction(() => {
      assistant.isSpeaking = true
    })
    if (!isFinal) return
    await speakAloud(text, language, (readingDone) => void this.speechRecognition.pauseUntil(readingDone))
    runInAction(() => {
      assistant.isSpeaking = false
    })
  }

  /** Check this after everything asynchronous. */
  private isInState(state: VoiceCall['state']): boolean {
    return this.state === state
  }

  private updateState(
    change: Partial<Pick<VoiceCall, 'state' | 'areMembersLoaded' | 'isConnected' | 'isMuted'>>,
  ): void {
    runInAction(() => Object.assign(this, change))
  }
}
