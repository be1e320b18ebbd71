import { reaction, when } from 'mobx'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import type { ImGroupId } from '../../model/group/ids'
import { browserConnectivity } from '../../platform/connectivity/browserConnectivity'
import type { VoiceChannel } from '../../platform/rtc/VoiceChannel'
import type { SpeechEvent, SpeechSession } from '../../platform/speech/SpeechRecognizer'
import { AzureSpeechManager } from '../../voice/AzureSpeechManager'
import { Recognizers } from '../../voice/speech/Recognizers'
import { spokenLanguage } from '../../voice/speech/spokenLanguage'
import { RtcSpeechSendMessageUtils } from './RtcSpeechSendMessageUtils'

/** So often it is tried again before anything has been understood. */
const mostAttempts = 5
const pause = 1000
/** The microphone that somebody was understood through has given a sound to the call, too, at most so long ago. */
const longestSentence = 15_000

/**
 * Understands what the user says in a call while the microphone is on: for the others to read along, and for the
 * conversation.
 */
export class AsrUtils {
  /** Some phones give the microphone to one listener only. Then it belongs to the call. */
  private static isMicrophoneShared = true

  private session: SpeechSession | undefined
  private isOn = false
  private attempts = 0
  /** What has been heard of a sentence that isn't over. */
  private unfinished = ''
  private retry: ReturnType<typeof setTimeout> | undefined
  private stopWaiting = () => {}
  private readonly messages: RtcSpeechSendMessageUtils
  private readonly endings: (() => void)[]

  constructor(
    imGroupId: ImGroupId,
    private readonly channel: () => VoiceChannel | undefined,
    private readonly recognizers = new Recognizers(),
    connectivity = browserConnectivity,
  ) {
    this.messages = new RtcSpeechSendMessageUtils(imGroupId)
    this.endings = [
      connectivity.watch(([kind]) => {
        if (kind === 'wifi' || kind === 'mobile') this.listenSoon()
      }),
      // The user may change it without leaving the call.
      reaction(spokenLanguage, () => this.listen()),
    ]
  }

  start(): void {
    if (this.isOn) return
    this.isOn = true
    this.listen()
  }

  /** Also takes back the sentence that the user has just said. */
  stop(): void {
    this.isOn = false
    this.messages.cancel()
    this.hush()
  }

  /** Whoever hangs up says no more: what they have said until now goes out as it is. */
  finish(): void {
    this.messages.sendNow()
    this.messages.sendMessage(this.unfinished)
    this.messages.sendNow()
  }

  /** For good. */
  close(): void {
    this.stop()
    for (const end of this.endings) end()
  }

  /** What the phone says by itself isn't the user's. */
  async pauseUntil(isOver: Promise<void>): Promise<void> {
    this.hush()
    await isOver
    if (this.isOn && !this.session) this.listen()
  }

  private hush(): void {
    clearTimeout(this.retry)
    this.stopWaiting()
    this.session?.abort()
    this.session = undefined
    this.unfinished = ''
  }

  private listen(): void {
    this.hush()
    const { best: recognizer } = this.recognizers
    if (!this.isOn || !recognizer || !AsrUtils.isMicrophoneShared) return
    // A dictation goes first: the browser listens for one of us only.
    this.stopWaiting = when(
      () => !AzureSpeechManager.instance.isRecognizing,
      () => {
        const { microphone } = this.channel() ?? {}
        this.session = recognizer.start(spokenLanguage(), (event) => this.hear(event), microphone)
      },
    )
  }

  private hear(event: SpeechEvent): void {
    if (event.event === 'sessionStopped') this.listen()
    if (event.event === 'canceled') this.failed(event.details)
    if (event.event === 'recognizing') {
      this.attempts = 0
      this.unfinished = event.text
      this.channel()?.caption(event.text, false)
    }
    if (event.event === 'recognized') {
      this.unfinished = ''
      this.channel()?.caption(event.text, true)
      this.messages.sendMessage(event.text)
      const { heardAt = performance.now() } = this.channel() ?? {}
      if (performance.now() - heardAt > longestSentence) this.leaveMicrophone()
    }
  }

  private failed(details: string): void {
    inAppLogUtil.logError(`The recogniser of speech has stopped: ${details}`)
    this.recognizers.replace(details)
    this.listenSoon()
  }

  private listenSoon(): void {
    if (!this.isOn || this.attempts >= mostAttempts) return
    this.attempts++
    clearTimeout(this.retry)
    this.retry = setTimeout(() => this.listen(), pause)
  }

  /** It understands the user while the others hear nothing. */
  private leaveMicrophone(): void {
    inAppLogUtil.logError('The recogniser of speech takes the microphone from the call: it is left alone.')
    AsrUtils.isMicrophoneShared = false
    this.hush()
  }
}
