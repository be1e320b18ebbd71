import { onNextUserGesture } from '../media/onNextUserGesture'
import type { WebRtcSignal } from './protocol'

/** Lowest audio level, from 0 to 1, that counts as speech. */
const speechThreshold = 0.04
/** Two phones normally find a route to each other within this time, in ms. */
const connectTimeout = 10_000

/** WebRTC connection to one other member, with audio in both directions. */
export class Peer {
  private readonly connection: RTCPeerConnection
  private readonly audioElement = new Audio()
  private sender: RTCRtpSender | undefined
  private isCaller = false
  /** Identifies the last audio packet that was checked. The browser's clock is unknown, so only test for equality. */
  private lastSoundTimestamp: number | undefined
  /** A `performance.now()` timestamp. Undefined while connected. */
  private disconnectedAt: number | undefined = performance.now()
  private negotiation = Promise.resolve()
  private cancelPlayOnTap = () => {}

  constructor(
    iceServers: RTCIceServer[],
    private readonly send: (signal: WebRtcSignal) => void,
    private track: MediaStreamTrack | undefined,
  ) {
    this.connection = new RTCPeerConnection({ iceServers, bundlePolicy: 'max-bundle' })
    const { connection, audioElement } = this
    connection.onicecandidate = ({ candidate }) => candidate && send({ candidate: candidate.toJSON() })
    connection.ontrack = ({ track }) => {
      audioElement.srcObject = new MediaStream([track])
      this.play()
    }
    connection.onconnectionstatechange = () => {
      const isConnected = connection.connectionState === 'connected'
      this.disconnectedAt = isConnected ? undefined : (this.disconnectedAt ?? performance.now())
      if (this.isCaller && connection.connectionState === 'failed') connection.restartIce()
    }
  }

  /** True if there has been no connection for a while, so that neither member hears the other. */
  get isUnreachable(): boolean {
    return this.disconnectedAt !== undefined && performance.now() - this.disconnectedAt > connectTimeout
  }

  /** Called by the member who joins, while those already in the call only respond. */
  startConnection(): void {
    const { connection } = this
    this.isCaller = true
    connection.onnegotiationneeded = () => this.enqueueStep(() => this.sendDescription())
    this.attachSender(connection.addTransceiver('audio'))
  }

  handleSignal(signal: WebRtcSignal): void {
    const { connection } = this
    this.enqueueStep(async () => {
      if ('candidate' in signal) return connection.addIceCandidate(signal.candidate)
      await connection.setRemoteDescription(signal.description)
      if (signal.description.type !== 'offer') return
      const transceiver = connection.getTransceivers()[0]!
      transceiver.direction = 'sendrecv'
      this.attachSender(transceiver)
      await this.sendDescription()
    })
  }

  setMicrophoneTrack(track: MediaStreamTrack | undefined): void {
    this.track = track
    void this.sender?.replaceTrack(track ?? null)
  }

  /** Does nothing if the audio is already playing. */
  play(): void {
    this.cancelPlayOnTap()
    this.audioElement.play().catch(() => {
      this.cancelPlayOnTap = onNextUserGesture(() => this.play())
    })
  }

  /** Whether a loud packet has arrived since the last call. */
  isSpeaking(): boolean {
    const [source] = this.connection.getReceivers()[0]?.getSynchronizationSources() ?? []
    const isNew = source?.timestamp !== this.lastSoundTimestamp
    this.lastSoundTimestamp = source?.timestamp
    return isNew && (source?.audioLevel ?? 0) > speechThreshold
  }

  /** Finds a new route after the phone has switched to another network. */
  restartIceIfNeeded(): void {
    if (this.isCaller && this.connection.connectionState !== 'connected') this.connection.restartIce()
  }

  close(): void {
    this.cancelPlayOnTap()
    this.connection.close()
    this.audioElement.srcObject = null
  }

  private attachSender({ sender }: RTCRtpTransceiver): void {
    this.sender = sender
    this.setMicrophoneTrack(this.track)
  }

  private async sendDescription(): Promise<void> {
    const { connection } = this
    await connection.setLocalDescription()
    const { type, sdp } = connection.localDescription!
    // Turn on DTX, which doesn't transmit silence: in a large call, most members are silent.
    this.send({ description: { type, sdp: sdp.replace('useinbandfec=1', 'useinbandfec=1;usedtx=1') } })
  }

  /** Runs negotiation steps one after the other, because each depends on the previous one. */
  private enqueueStep(step: () => Promise<void>): void {
    this.negotiation = this.negotiation.then(async () => {
      if (this.connection.signalingState === 'closed') return
      await step().catch((error) => console.warn('A WebRTC negotiation step has failed:', error))
    })
  }
}
