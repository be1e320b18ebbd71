import { reaction, when } from 'mobx'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import type { ImGroupId } from '../../model/group/ids'
import { browserConnectivity } from '../../platform/connectivity/browserConnectivity'
import type { ConnectionKind } from '../../platform/connectivity/Connectivity'
import type { VoiceChannel } from '../../platform/rtc/VoiceChannel'
import type { SpeechEvent, SpeechSession } from '../../platform/speech/SpeechRecognizer'
import { AzureSpeechManager } from '../../voice/AzureSpeechManager'
import { SpeechToTextUtils } from '../../voice/SpeechToTextUtils'
import { Recognizers } from '../../voice/speech/Recognizers'
import { speechLocale } from '../../voice/speech/speechLocale'
import { RtcSpeechSendMessageUtils } from './RtcSpeechSendMessageUtils'

/** So many changes of the network are followed before anything has been understood. */
const maxNetworkRestarts = 5
const restartDelay = 1000
/** Between two attempts of a recogniser that goes on failing. */
const maxRestartDelay = 30_000
/** The microphone that somebody was understood through has given a sound to the call, too, at most so long ago. */
const maxSentenceDuration = 15_000

/** That goes first: the browser listens for one of us only. */
const isDictating = () =>
  AzureSpeechManager.instance.isRecognizing || SpeechToTextUtils.instance.isRecognizing

/**
 * Understands what the user says in a call while the microphone is on: for the others to read along, and for the
 * conversation.
 */
export class AsrUtils {
  /** Some phones give the microphone to one listener only. Then it belongs to the call. */
  private static canShareMicrophone = true

  private session: SpeechSession | undefined
  private isEnabled = false
  private network: ConnectionKind | undefined
  private networkRestartCount = 0
  private failureCount = 0
  /** So many things that the phone says aloud aren't over. */
  private activePauseCount = 0
  /** What has been heard of a sentence that isn't over. */
  private partialSentence = ''
  private retryTimer: ReturnType<typeof setTimeout> | undefined
  private stopWaitingForDictation = () => {}
  private readonly messageSender: RtcSpeechSendMessageUtils
  private readonly disposers: (() => void)[]

  constructor(
    imGroupId: ImGroupId,
    private readonly getChannel: () => VoiceChannel | undefined,
    private readonly recognizers = new Recognizers(),
    connectivity = browserConnectivity,
  ) {
    this.messageSender = new RtcSpeechSendMessageUtils(imGroupId)
    void connectivity.current().then(([kind]) => {
      this.network ??= kind
    })
    this.disposers = [
      connectivity.watch(([kind]) => this.handleNetworkChange(kind)),
      // The user may change it without leaving the call.
      reaction(speechLocale, () => this.startListening()),
    ]
  }

  start(): void {
    if (this.isEnabled) return
    this.isEnabled = true
    this.startListening()
  }

  /** Also takes back the sentence that the user has just said. */
  stop(): void {
    this.isEnabled = false
    this.messageSender.cancel()
    this.stopListening()
  }

  /** Whoever hangs up says no more: what they have said until now goes out as it is. Resolves when it has arrived. */
  async flush(): Promise<void> {
    const sentence = this.messageSender.sendNow()
    this.messageSender.sendMessage(this.partialSentence)
    await Promise.all([sentence, this.messageSender.sendNow()])
  }

  /** For good. */
  dispose(): void {
    this.stop()
    for (const end of this.disposers) end()
  }

  /** What the phone says by itself isn't the user's. What the user had begun to say is. */
  async pauseUntil(isOver: Promise<void>): Promise<void> {
    this.activePauseCount++
    this.session?.stop()
    await isOver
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
      // Its last words come a moment after its end.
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
    if (event.event === 'canceled') this.handleFailure(event.details)
    else if (event.event !== 'sessionStarted') this.networkRestartCount = this.failureCount = 0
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
      if (performance.now() - lastSoundAt > maxSentenceDuration) this.releaseMicrophone()
    }
  }

  private handleFailure(details: string): void {
    if (isDictating()) {
      this.startListening()
      return
    }
    inAppLogUtil.logError(`The recogniser of speech has stopped: ${details}`)
    this.recognizers.switchToFallback(details)
    this.scheduleListening(Math.min(restartDelay * 2 ** this.failureCount++, maxRestartDelay))
  }

  /** What has failed without a network needn't fail now. */
  private handleNetworkChange(network: ConnectionKind | undefined): void {
    // A phone also reports that the same network has become slower.
    const isNew = network !== this.network
    this.network = network
    if (!isNew || (network !== 'wifi' && network !== 'mobile')) return
    if (!this.isEnabled || this.networkRestartCount >= maxNetworkRestarts) return
    this.networkRestartCount++
    this.failureCount = 0
    this.scheduleListening(restartDelay)
  }

  private scheduleListening(time: number): void {
    clearTimeout(this.retryTimer)
    this.retryTimer = setTimeout(() => this.startListening(), time)
  }

  /** It understands the user while the others hear nothing. */
  private releaseMicrophone(): void {
    inAppLogUtil.logError('The recogniser of speech takes the microphone from the call: it is left alone.')
    AsrUtils.canShareMicrophone = false
    this.stopListening()
  }
}
