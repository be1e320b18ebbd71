import { onNextUserGesture } from '../media/onNextUserGesture'
import type { Signal } from './protocol'

/** As loud as a voice is, on the browser's scale from 0 to 1. */
const speechThreshold = 0.04

/** The way to one other person: the user's voice goes there, and theirs comes back. */
export class Peer {
  private readonly connection: RTCPeerConnection
  private readonly audioElement = new Audio()
  private sender: RTCRtpSender | undefined
  private isCaller = false
  /** When the sound came that was looked at last, on a clock that only the browser knows. */
  private lastSoundTimestamp: number | undefined
  private negotiation = Promise.resolve()
  private cancelPlayOnTap = () => {}

  constructor(
    iceServers: RTCIceServer[],
    private readonly send: (signal: Signal) => void,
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
      if (this.isCaller && connection.connectionState === 'failed') connection.restartIce()
    }
  }

  /** Who comes calls who is there. */
  startConnection(): void {
    const { connection } = this
    this.isCaller = true
    connection.onnegotiationneeded = () => this.enqueueStep(() => this.sendDescription())
    this.attachSender(connection.addTransceiver('audio'))
  }

  handleSignal(signal: Signal): void {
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

  /** Nothing happens while the other one can be heard. */
  play(): void {
    this.cancelPlayOnTap()
    this.audioElement.play().catch(() => {
      this.cancelPlayOnTap = onNextUserGesture(() => this.play())
    })
  }

  /** Whether anything loud has come since the last look. */
  isSpeaking(): boolean {
    const [source] = this.connection.getReceivers()[0]?.getSynchronizationSources() ?? []
    const isNew = source?.timestamp !== this.lastSoundTimestamp
    this.lastSoundTimestamp = source?.timestamp
    return isNew && (source?.audioLevel ?? 0) > speechThreshold
  }

  /** Looks for another way, after the phone has changed its network. */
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
    // Silence needn't be sent: in a large call, that is nearly all there is.
    this.send({ description: { type, sdp: sdp.replace('useinbandfec=1', 'useinbandfec=1;usedtx=1') } })
  }

  /** Each step builds on the one before. */
  private enqueueStep(step: () => Promise<void>): void {
    this.negotiation = this.negotiation.then(async () => {
      if (this.connection.signalingState === 'closed') return
      await step().catch((error) => console.warn('A voice connection hesitates:', error))
    })
  }
}
