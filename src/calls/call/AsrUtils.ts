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
import { spokenLanguage } from '../../voice/speech/spokenLanguage'
import { RtcSpeechSendMessageUtils } from './RtcSpeechSendMessageUtils'

/** So many changes of the network are followed before anything has been understood. */
const mostChanges = 5
const pause = 1000
/** Between two attempts of a recogniser that goes on failing. */
const longestPause = 30_000
/** The microphone that somebody was understood through has given a sound to the call, too, at most so long ago. */
const longestSentence = 15_000

/** That goes first: the browser listens for one of us only. */
const isDictating = () =>
  AzureSpeechManager.instance.isRecognizing || SpeechToTextUtils.instance.isRecognizing

/**
 * Understands what the user says in a call while the microphone is on: for the others to read along, and for the
 * conversation.
 */
export class AsrUtils {
  /** Some phones give the microphone to one listener only. Then it belongs to the call. */
  private static isMicrophoneShared = true

  private session: SpeechSession | undefined
  private isOn = false
  private network: ConnectionKind | undefined
  private changes = 0
  private failures = 0
  /** So many things that the phone says aloud aren't over. */
  private pauses = 0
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
    void connectivity.current().then(([kind]) => {
      this.network ??= kind
    })
    this.endings = [
      connectivity.watch(([kind]) => this.networkChanged(kind)),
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

  /** Whoever hangs up says no more: what they have said until now goes out as it is. Resolves when it has arrived. */
  async finish(): Promise<void> {
    const sentence = this.messages.sendNow()
    this.messages.sendMessage(this.unfinished)
    await Promise.all([sentence, this.messages.sendNow()])
  }

  /** For good. */
  close(): void {
    this.stop()
    for (const end of this.endings) end()
  }

  /** What the phone says by itself isn't the user's. What the user had begun to say is. */
  async pauseUntil(isOver: Promise<void>): Promise<void> {
    this.pauses++
    this.session?.stop()
    await isOver
    this.pauses--
    if (!this.session) this.listen()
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
    if (!this.isOn || this.pauses > 0 || !recognizer || !AsrUtils.isMicrophoneShared) return
    if (isDictating()) {
      // Its last words come a moment after its end.
      this.stopWaiting = when(
        () => !isDictating(),
        () => this.listenIn(pause),
      )
      return
    }
    const { microphone } = this.channel() ?? {}
    this.session = recognizer.start(spokenLanguage(), (event) => this.hear(event), microphone)
  }

  private hear(event: SpeechEvent): void {
    if (event.event === 'canceled') this.failed(event.details)
    else if (event.event !== 'sessionStarted') this.changes = this.failures = 0
    if (event.event === 'sessionStopped') this.listen()
    if (event.event === 'recognizing') {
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
    if (isDictating()) {
      this.listen()
      return
    }
    inAppLogUtil.logError(`The recogniser of speech has stopped: ${details}`)
    this.recognizers.replace(details)
    this.listenIn(Math.min(pause * 2 ** this.failures++, longestPause))
  }

  /** What has failed without a network needn't fail now. */
  private networkChanged(network: ConnectionKind | undefined): void {
    // A phone also reports that the same network has become slower.
    const isNew = network !== this.network
    this.network = network
    if (!isNew || (network !== 'wifi' && network !== 'mobile')) return
    if (!this.isOn || this.changes >= mostChanges) return
    this.changes++
    this.failures = 0
    this.listenIn(pause)
  }

  private listenIn(time: number): void {
    clearTimeout(this.retry)
    this.retry = setTimeout(() => this.listen(), time)
  }

  /** It understands the user while the others hear nothing. */
  private leaveMicrophone(): void {
    inAppLogUtil.logError('The recogniser of speech takes the microphone from the call: it is left alone.')
    AsrUtils.isMicrophoneShared = false
    this.hush()
  }
}
