import { action, computed, makeObservable, observable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { showFailToast, showInfoToast } from '../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'
import { generateRtcUserToken } from '../../model/call/rtcCalls'
import { assistantRtcId } from '../../model/call/rtcUsers'
import { readSubtitleMessage, type SubtitleWord } from '../../model/call/SubtitleMessage'
import type { GroupChat } from '../../model/group/GroupChat'
import { mostPeople } from '../../platform/rtc/protocol'
import type { Loss, VoiceChannel, VoiceService } from '../../platform/rtc/VoiceChannel'
import { voiceService } from '../../platform/rtc/voiceService'
import { serviceClock } from '../../platform/serviceClock'
import { speakAloud, stopSpeakingAloud } from '../../platform/speech/speakAloud'
import { within } from '../../platform/within'
import { AsrUtils } from './AsrUtils'
import { CallServices } from './CallServices'
import type { Member } from './Member'
import { Members } from './Members'
import { Subtitles } from './Subtitles'
import { sendRtcSignal } from './sendRtcSignal'

/** So long a call that is hung up waits for the last words to reach the conversation. */
const patience = 2000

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
  isReady = false
  /** False while the way to the others is lost, and looked for. */
  isConnected = true
  isMuted = false
  areSubtitlesShown = false
  /** By the clock, which goes on while the app is out of sight. */
  startedAt = 0
  readonly members = new Members()
  readonly subtitles = new Subtitles()

  private channel: VoiceChannel | undefined
  private services: CallServices | undefined
  /** The back end knows that the user has begun this call. */
  private isCreated: Promise<boolean> | undefined
  /** The others, or another phone of the user, talk on: there is nothing to call off. */
  private isSentAway = false
  private readonly speech: AsrUtils

  constructor(
    readonly origin: CallOrigin,
    private readonly voice: VoiceService = voiceService,
  ) {
    this.speech = new AsrUtils(origin.group.imGroupId, () => this.channel)
    makeObservable<this, 'enter'>(this, {
      state: observable,
      isReady: observable,
      isConnected: observable,
      isMuted: observable,
      areSubtitlesShown: observable,
      startedAt: observable,
      isOver: computed,
      toggleSubtitles: action,
      enter: action,
    })
  }

  /** Nobody can come back to it. */
  get isOver(): boolean {
    return this.state === 'leaving' || this.state === 'over'
  }

  ring(): void {
    if (this.state === 'created') this.set({ state: 'ringing' })
  }

  async join(): Promise<void> {
    if (this.state !== 'created' && this.state !== 'ringing') return
    this.set({ state: 'joining' })
    const { answer } = await ask(generateRtcUserToken, { group_id: this.origin.group.imGroupId })
    if (!this.isStill('joining')) return
    if (!answer) return this.fail()

    const { token, channel_id: channelId, rtc_user_id: userId } = answer
    this.members.ownRtcUserId = userId
    this.services = new CallServices(channelId, userId)
    if (this.origin.targets) void this.callServices()

    this.channel = this.voice.open(
      { token, channelId, userId },
      {
        personJoined: (rtcUserId) => this.personJoined(rtcUserId),
        personLeft: (rtcUserId) => this.members.remove(rtcUserId),
        speaking: (rtcUserIds) => this.members.showSpeaking(rtcUserIds),
        message: (bytes) => this.read(bytes),
        connectionChanged: (isConnected) => this.set({ isConnected }),
        lost: (reason) => this.lost(reason),
        microphoneChanged: (isOpen) => this.microphoneChanged(isOpen),
      },
    )
    if (this.isMuted) void this.channel.setMuted(true)
    try {
      await this.channel.join()
    } catch (error) {
      // The channel has told, or the user has left.
      return inAppLogUtil.logInfo(String(error))
    }
    if (this.isStill('joining')) this.enter()
  }

  /** As the user wishes. What they have just said still reaches the conversation. */
  hangUp(): Promise<void> {
    return this.leave(within(patience, this.speech.finish()))
  }

  /**
   * From wherever it is. The microphone is closed when this returns; what follows is the back end's. It hears of the end
   * after the `lastWords`: these belong to the call.
   */
  async leave(lastWords?: Promise<void>): Promise<void> {
    if (this.isOver) return
    const { state, services } = this
    const isLast = !this.isSentAway && this.members.list.length <= 2
    this.set({ state: 'leaving' })
    Object.assign(this.origin.group, { isInCall: false, ...(state === 'in' && { leftCallAt: Date.now() }) })
    this.speech.close()
    stopSpeakingAloud()
    this.members.close()
    this.channel?.leave(lastWords)
    services?.end()
    if (lastWords) await lastWords
    const isCalledOff =
      state === 'in'
        ? (await services?.log('left')) && isLast
        : // Has rung nobody, but the assistant may be there; or others, who were talking before.
          (await this.isCreated) && isLast && services!.isDeserted(await services!.members())
    // The user may have called the same group again.
    if (isCalledOff && !this.origin.group.isInCall) {
      await Promise.all([
        sendRtcSignal('cancel', this.origin.group.imGroupId, { channelId: services!.channelId }),
        services!.callOff(),
      ])
    }
    this.set({ state: 'over' })
  }

  async toggleMicrophone(): Promise<void> {
    const isMuted = !this.isMuted
    this.set({ isMuted })
    if (isMuted) this.speech.stop()
    const isDone = await this.channel?.setMuted(isMuted)
    if (isDone && !this.isOver && !this.isMuted) this.speech.start()
  }

  toggleSubtitles(): void {
    this.areSubtitlesShown = !this.areSubtitlesShown
  }

  private enter(): void {
    const { username, avatarUrl } = locator.find(StorageService).getUserInfoData()
    const { group, targets } = this.origin
    this.state = 'in'
    this.startedAt = serviceClock.now()
    group.isInCall = true
    this.members.add(this.members.ownRtcUserId, { username, avatarUrl })
    void this.services!.log('joined')
    void this.nameMembers()
    if (!targets) return
    void sendRtcSignal('invite', group.imGroupId, {
      channelId: '',
      groupName: group.name,
      targets: [...targets],
    })
  }

  /** Its end, when the user hasn't asked for it. */
  private fail(isFull = false): void {
    if (isFull) showFailToast(S.current.voiceCallIsFull(mostPeople))
    else if (this.state === 'in') showFailToast(S.current.networkConnectionLost)
    else showFailToast(S.current.voiceCallCreationFailedPossiblyDueToNetworkInstabilityPleaseTryAgain)
    void this.leave()
  }

  private lost(reason: Loss): void {
    this.isSentAway = reason !== 'unreachable'
    if (reason === 'sentAway' && this.state === 'in') void this.leave()
    else this.fail(reason === 'full')
  }

  private personJoined(rtcUserId: number): void {
    const { assistantName: username, assistantAvatar: avatarUrl } = this.origin.group
    this.members.add(rtcUserId, rtcUserId === assistantRtcId ? { username, avatarUrl } : undefined)
    if (this.isReady) this.members.fetchNames()
  }

  /** Who comes into a call finds others there, whoever begins one is the first, and who answers may be too late. */
  private async nameMembers(): Promise<void> {
    const { inviter, targets } = this.origin
    if (!targets) {
      const services = this.services!
      const members = await services.members()
      for (const { rtcUserId, ...person } of members ?? []) this.members.name(rtcUserId, person)
      // The voice service may know of somebody of whom the back end hasn't heard yet.
      const isDeserted = services.isDeserted(members && [...members, ...this.members.list])
      // Whoever comes back to their own call, in another window or after a crash, may be its only one.
      if (inviter && isDeserted && this.isStill('in')) {
        showInfoToast(S.current.voiceCallEnded)
        return this.leave()
      }
    }
    this.set({ isReady: true })
    this.members.fetchNames()
  }

  private async callServices(): Promise<void> {
    this.isCreated = this.services!.log('created')
    const isContent = !(await this.isCreated) || (await this.services!.start())
    if (!isContent) await this.hangUp()
  }

  /** Without one the user hears the others all the same. */
  private microphoneChanged(isOpen: boolean): void {
    if (!isOpen) {
      this.set({ isMuted: true })
      // It may be found again, but speaks only when the user wants it to.
      void this.channel?.setMuted(true)
      this.speech.stop()
      showFailToast(S.current.weNeedAccessToYourMicrophoneForVoiceInteraction)
    } else if (!this.isMuted) {
      this.speech.start()
    }
  }

  private read(bytes: Uint8Array): void {
    const { uid, words, culture } = readSubtitleMessage(bytes)
    const speaker = this.members.find(uid)
    if (!speaker) return
    for (const word of words) {
      this.subtitles.hear(speaker, word, this.members.list.length)
      if (uid === assistantRtcId) void this.speakFor(speaker, word, culture)
    }
  }

  /** The assistant has no voice but the phone's. */
  private async speakFor(
    assistant: Member,
    { text, isFinal }: SubtitleWord,
    language: string,
  ): Promise<void> {
    runInAction(() => {
      assistant.isSpeaking = true
    })
    if (!isFinal) return
    await speakAloud(text, language, (isOver) => void this.speech.pauseUntil(isOver))
    runInAction(() => {
      assistant.isSpeaking = false
    })
  }

  /** Asked after everything that takes time. */
  private isStill(state: VoiceCall['state']): boolean {
    return this.state === state
  }

  private set(change: Partial<Pick<VoiceCall, 'state' | 'isReady' | 'isConnected' | 'isMuted'>>): void {
    runInAction(() => Object.assign(this, change))
  }
}
