import { onNextTap } from '../media/onNextTap'
import type { Signal } from './protocol'

/** As loud as a voice is, on the browser's scale from 0 to 1. */
const voice = 0.04

/** The way to one other person: the user's voice goes there, and theirs comes back. */
export class Peer {
  private readonly connection: RTCPeerConnection
  private readonly sound = new Audio()
  private sender: RTCRtpSender | undefined
  private isCaller = false
  /** When the sound came that was looked at last, on a clock that only the browser knows. */
  private heardAt: number | undefined
  private steps = Promise.resolve()
  private stopWaiting = () => {}

  constructor(
    iceServers: RTCIceServer[],
    private readonly send: (signal: Signal) => void,
    private track: MediaStreamTrack | undefined,
  ) {
    this.connection = new RTCPeerConnection({ iceServers, bundlePolicy: 'max-bundle' })
    const { connection, sound } = this
    connection.onicecandidate = ({ candidate }) => candidate && send({ candidate: candidate.toJSON() })
    connection.ontrack = ({ track }) => {
      sound.srcObject = new MediaStream([track])
      this.play()
    }
    connection.onconnectionstatechange = () => {
      if (this.isCaller && connection.connectionState === 'failed') connection.restartIce()
    }
  }

  /** Who comes calls who is there. */
  call(): void {
    const { connection } = this
    this.isCaller = true
    connection.onnegotiationneeded = () => this.inTurn(() => this.describe())
    this.speakThrough(connection.addTransceiver('audio'))
  }

  take(signal: Signal): void {
    const { connection } = this
    this.inTurn(async () => {
      if ('candidate' in signal) return connection.addIceCandidate(signal.candidate)
      await connection.setRemoteDescription(signal.description)
      if (signal.description.type !== 'offer') return
      const transceiver = connection.getTransceivers()[0]!
      transceiver.direction = 'sendrecv'
      this.speakThrough(transceiver)
      await this.describe()
    })
  }

  speakInto(track: MediaStreamTrack | undefined): void {
    this.track = track
    void this.sender?.replaceTrack(track ?? null)
  }

  /** Nothing happens while the other one can be heard. */
  play(): void {
    this.stopWaiting()
    this.sound.play().catch(() => {
      this.stopWaiting = onNextTap(() => this.play())
    })
  }

  /** Whether anything loud has come since the last look. */
  hear(): boolean {
    const [source] = this.connection.getReceivers()[0]?.getSynchronizationSources() ?? []
    const isNew = source?.timestamp !== this.heardAt
    this.heardAt = source?.timestamp
    return isNew && (source?.audioLevel ?? 0) > voice
  }

  /** Looks for another way, after the phone has changed its network. */
  mend(): void {
    if (this.isCaller && this.connection.connectionState !== 'connected') this.connection.restartIce()
  }

  close(): void {
    this.stopWaiting()
    this.connection.close()
    this.sound.srcObject = null
  }

  private speakThrough({ sender }: RTCRtpTransceiver): void {
    this.sender = sender
    this.speakInto(this.track)
  }

  private async describe(): Promise<void> {
    const { connection } = this
    await connection.setLocalDescription()
    const { type, sdp } = connection.localDescription!
    // Silence needn't be sent: in a large call, that is nearly all there is.
    this.send({ description: { type, sdp: sdp.replace('useinbandfec=1', 'useinbandfec=1;usedtx=1') } })
  }

  /** Each step builds on the one before. */
  private inTurn(step: () => Promise<void>): void {
    this.steps = this.steps.then(async () => {
      if (this.connection.signalingState === 'closed') return
      await step().catch((error) => console.warn('A voice connection hesitates:', error))
    })
  }
}
