import { type FromMeetingPoint, full, refused, type Signal, type ToMeetingPoint } from './protocol'
import { Underway } from './Underway'
import type { Loss } from './VoiceChannel'

/** A phone's network goes without a word: the connection asks for a sign of life this often. */
const pulse = 4000
/** So long a lost connection is looked for. */
const patience = 30_000
const losses: Record<number, Loss> = { [refused]: 'sentAway', [full]: 'full' }

interface Listener {
  told(message: FromMeetingPoint): void
  bytes(bytes: Uint8Array): void
  /** What was said before is lost; the joining comes first again. */
  connectionLost(): void
  /** For good. */
  ended(reason: Loss): void
}

/** The wire to the place where the members of a channel find each other. When it tears, it is tied again. */
export class MeetingPoint {
  private socket: WebSocket | undefined
  private isAlive = false
  private isClosed = false
  /** The meeting point has let this connection in. */
  private isIn = false
  private heard = 0
  private underway = new Underway<ToMeetingPoint>()
  private lostAt = Date.now()
  private retry: ReturnType<typeof setTimeout> | undefined
  private readonly pulse = setInterval(() => this.check(), pulse)
  private readonly stop = new AbortController()

  constructor(
    private readonly address: string,
    private readonly join: Omit<ToMeetingPoint & { kind: 'join' }, 'heard'>,
    private readonly listener: Listener,
  ) {
    const { signal } = this.stop
    window.addEventListener('online', () => this.connectAnew(), { signal })
    window.addEventListener('offline', () => this.drop(), { signal })
    this.connect()
  }

  /** Arrives, if only when the connection is there again. */
  signal(to: number, signal: Signal): void {
    const message = { kind: 'signal', to, signal } as const
    this.underway.add(message)
    if (this.isIn) this.send(message)
  }

  /** Goes nowhere while the connection is lost. */
  send(message: ToMeetingPoint): void {
    if (this.socket?.readyState === WebSocket.OPEN) this.socket.send(JSON.stringify(message))
  }

  close(): void {
    this.isClosed = true
    this.stop.abort()
    clearInterval(this.pulse)
    clearTimeout(this.retry)
    // With a reason: who goes like this doesn't come back.
    this.socket?.close(1000)
  }

  /** What was tried without a network may take long to fail. */
  private connectAnew(): void {
    if (this.isIn) return
    this.socket?.close()
    this.socket = undefined
    this.connect()
  }

  private connect(): void {
    if (this.socket || this.isClosed) return
    clearTimeout(this.retry)
    const socket = new WebSocket(this.address)
    this.socket = socket
    this.isAlive = true
    this.isIn = false
    socket.binaryType = 'arraybuffer'
    socket.onopen = () => this.send({ ...this.join, heard: this.heard })
    socket.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
      if (this.socket !== socket || this.isClosed) return
      this.isAlive = true
      this.lostAt = 0
      if (typeof data === 'string') this.hear(JSON.parse(data))
      else this.listener.bytes(new Uint8Array(data))
    }
    socket.onclose = ({ code }) => {
      if (this.socket === socket) this.drop(losses[code])
    }
  }

  private hear(message: FromMeetingPoint): void {
    if (message.kind === 'joined') {
      if (!message.isBack) {
        this.heard = 0
        this.underway = new Underway()
      }
      for (const lost of this.underway.confirm(message.heard)) this.send(lost)
      this.isIn = true
    } else if (message.kind === 'pong') this.underway.confirm(message.heard)
    else this.heard++
    this.listener.told(message)
  }

  private check(): void {
    if (this.isAlive) this.send({ kind: 'ping', heard: this.heard })
    else this.drop()
    this.isAlive = false
  }

  private drop(reason: Loss = 'unreachable'): void {
    if (this.isClosed) return
    const { socket } = this
    this.socket = undefined
    this.isIn = false
    socket?.close()
    if (!this.lostAt) {
      this.lostAt = Date.now()
      this.listener.connectionLost()
    }
    if (reason !== 'unreachable' || Date.now() - this.lostAt > patience) {
      this.close()
      this.listener.ended(reason)
    } else {
      clearTimeout(this.retry)
      this.retry = setTimeout(() => this.connect(), 700)
    }
  }
}
