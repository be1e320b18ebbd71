import { reaction, when } from 'mobx'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import type { ImGroupId } from '../../model/group/ids'
import { browserConnectivity } from '../../platform/connectivity/browserConnectivity'
import type { ConnectionKind } from '../../platform/connectivity/Connectivity'
import type { VoiceChannel } from '../../platform/rtc/VoiceChannel'
import type { SpeechEvent, SpeechSession } from '../../platform/speech/SpeechRecognizer'
import { AzureSpeechManager } from '../../voice/AzureSpeechManager'
import { SpeechToTextUtils } from '../../voice/SpeechToTextUtils'
import { SpeechRecognizers } from '../../voice/speech/SpeechRecognizers'
import { speechLocale } from '../../voice/speech/speechLocale'
import { RtcSpeechSendMessageUtils } from './RtcSpeechSendMessageUtils'

/** After this many restarts, ignores network changes until recognition works again. */
const maxNetworkRestarts = 5
const restartDelay = 1000
/** Upper limit of the exponential backoff, in ms. */
const maxRestartDelay = 30_000
/**
 * In ms. If a sentence is recognized after a longer silence, the recognizer has taken the microphone away from the
 * call.
 */
const maxMicrophoneSilence = 15_000

/** Dictation has priority, because browsers run only one speech recognition at a time. */
const isDictating = () =>
  AzureSpeechManager.instance.isRecognizing || SpeechToTextUtils.instance.isRecognizing

/**
 * Speech recognition for a call. Transcribes what the user says while the microphone is on, for the subtitles and for
 * the group's chat.
 */
export class AsrUtils {
  /** False if the phone gives the microphone to only one consumer at a time. The call gets it then. */
  private static canShareMicrophone = true

  private session: SpeechSession | undefined
  private isEnabled = false
  private network: ConnectionKind | undefined
  private networkRestartCount = 0
  private failureCount = 0
  /** Number of texts that are being read aloud or waiting for it. */
  private activePauseCount = 0
  /** The recognized part of an unfinished sentence. */
  private partialSentence = ''
  private retryTimer: ReturnType<typeof setTimeout> | undefined
  private stopWaitingForDictation = () => {}
  private readonly messageSender: RtcSpeechSendMessageUtils
  private readonly disposers: (() => void)[]

  constructor(
    imGroupId: ImGroupId,
    private readonly getChannel: () => VoiceChannel | undefined,
    private readonly recognizers = new SpeechRecognizers(),
    connectivity = browserConnectivity,
  ) {
    this.messageSender = new RtcSpeechSendMessageUtils(imGroupId)
    void connectivity.current().then(([kind]) => {
      this.network ??= kind
    })
    this.disposers = [
      connectivity.watch(([kind]) => this.handleNetworkChange(kind)),
      // Restart when the user changes the language during the call.
      reaction(speechLocale, () => this.startListening()),
    ]
  }

  start(): void {
    if (this.isEnabled) return
    this.isEnabled = true
    this.startListening()
  }

  /** Also cancels the last sentence if it's still waiting to be sent. */
  stop(): void {
    this.isEnabled = false
    this.messageSender.cancel()
    this.stopListening()
  }

  /**
   * Before hanging up, sends everything that was recognized, even an unfinished sentence. Resolves when it has arrived.
   */
  async sendRecognizedSpeech(): Promise<void> {
    const sentence = this.messageSender.sendNow()
    this.messageSender.sendMessage(this.partialSentence)
    await Promise.all([sentence, this.messageSender.sendNow()])
  }

  dispose(): void {
    this.stop()
    for (const dispose of this.disposers) dispose()
  }

  /** Pauses while the phone reads a text aloud, to not transcribe it. Keeps what the user had started to say. */
  async pauseUntil(readingDone: Promise<void>): Promise<void> {
    this.activePauseCount++
    this.session?.stop()
    await readingDone
    this.activePauseCount--
    if (!this.session) this.startListening()
  }

  private stopListening(): void {
    clearTimeout(this.retryTimer)
    this.stopWaitingForDictation()
    this.session?.abort()
    this.session = undefined
    this.partialSentence = ''
  }

  private startListening(): void {
    this.stopListening()
    const { best: recognizer } = this.recognizers
    if (!this.isEnabled || this.activePauseCount > 0 || !recognizer || !AsrUtils.canShareMicrophone) return
    if (isDictating()) {
      // The last result of a dictation arrives a moment after it has ended.
      this.stopWaitingForDictation = when(
        () => !isDictating(),
        () => this.scheduleListening(restartDelay),
      )
      return
    }
    const { microphone } = this.getChannel() ?? {}
    this.session = recognizer.start(speechLocale(), (event) => this.handleEvent(event), microphone)
  }

  private handleEvent(event: SpeechEvent): void {
    const isWorking = event.event !== 'canceled' && event.event !== 'sessionStarted'
    if (isWorking) this.networkRestartCount = this.failureCount = 0
    if (event.event === 'canceled') this.handleFailure(event.details)
    if (event.event === 'sessionStopped') this.startListening()
    if (event.event === 'recognizing') {
      this.partialSentence = event.text
      this.getChannel()?.sendCaption(event.text, false)
    }
    if (event.event === 'recognized') {
      this.partialSentence = ''
      this.getChannel()?.sendCaption(event.text, true)
      this.messageSender.sendMessage(event.text)
      const { lastSoundAt = performance.now() } = this.getChannel() ?? {}
      const isMicrophoneSilent = performance.now() - lastSoundAt > maxMicrophoneSilence
      if (isMicrophoneSilent) this.releaseMicrophone()
    }
  }

  private handleFailure(details: string): void {
    // Dictation has interrupted the recognition. `startListening` waits until it ends.
    if (isDictating()) {
      this.startListening()
      return
    }
    inAppLogUtil.logError(`Speech recognition failed: ${details}`)
    this.recognizers.switchToFallback(details)
    this.scheduleListening(Math.min(restartDelay * 2 ** this.failureCount++, maxRestartDelay))
  }

  /** Restarts recognition when the network changes, because it may have failed while offline. */
  private handleNetworkChange(network: ConnectionKind | undefined): void {
    // Phones also fire this event when only the speed of the network changes.
    const hasChanged = network !== this.network
    this.network = network
    const isUsable = network === 'wifi' || network === 'mobile'
    if (!hasChanged || !isUsable) return
    if (!this.isEnabled || this.networkRestartCount >= maxNetworkRestarts) return
    this.networkRestartCount++
    this.failureCount = 0
    this.scheduleListening(restartDelay)
  }

  private scheduleListening(delay: number): void {
    clearTimeout(this.retryTimer)
    this.retryTimer = setTimeout(() => this.startListening(), delay)
  }

  /** The recognizer hears the user, but the other members don't, so turn off the recognition. */
  private releaseMicrophone(): void {
    inAppLogUtil.logError('Speech recognition takes the microphone away from the call, so it is turned off.')
    AsrUtils.canShareMicrophone = false
    this.stopListening()
  }
}
