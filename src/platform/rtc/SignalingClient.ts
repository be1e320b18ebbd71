import {
  channelFullCloseCode,
  type FromSignalingServer,
  rejectedCloseCode,
  type ToSignalingServer,
  type WebRtcSignal,
} from './protocol'
import { UnackedMessages } from './UnackedMessages'
import type { DisconnectReason } from './VoiceChannel'

/** Heartbeat interval. Phones lose their network without closing the WebSocket. */
const pingInterval = 4000
/** Stops reconnecting after this time. */
const reconnectTimeout = 30_000
const reconnectDelay = 700
const disconnectReasons: Record<number, DisconnectReason> = {
  [rejectedCloseCode]: 'sentAway',
  [channelFullCloseCode]: 'full',
}

interface Listener {
  onMessage(message: FromSignalingServer): void
  onBytes(bytes: Uint8Array): void
  /** The client is reconnecting, after which `joined` comes first again. */
  onConnectionLost(): void
  /** The connection is closed for good. */
  onEnd(reason: DisconnectReason): void
}

/** Connection to the signaling server, where the members of a channel find each other. Reconnects automatically. */
export class SignalingClient {
  private socket: WebSocket | undefined
  private hasRecentMessage = false
  private isClosed = false
  /** Whether the server has accepted the current connection. */
  private hasJoined = false
  /** Number of reliable messages received so far, which the server gets as `heard`. */
  private receivedCount = 0
  private unackedMessages = new UnackedMessages<ToSignalingServer>()
  /** When the connection was lost, or 0 while connected. */
  private lostAt = Date.now()
  private retryTimer: ReturnType<typeof setTimeout> | undefined
  private readonly pingTimer = setInterval(() => this.pingOrDisconnect(), pingInterval)
  private readonly abortController = new AbortController()

  constructor(
    private readonly url: string,
    private readonly joinMessage: Omit<ToSignalingServer & { kind: 'join' }, 'heard'>,
    private readonly listener: Listener,
  ) {
    const { signal } = this.abortController
    window.addEventListener('online', () => this.reconnect(), { signal })
    window.addEventListener('offline', () => this.handleDisconnect(), { signal })
    this.connect()
  }

  /** Reliable: sent again after a reconnect if necessary. */
  sendSignal(to: number, signal: WebRtcSignal): void {
    const message = { kind: 'signal', to, signal } as const
    this.unackedMessages.add(message)
    if (this.hasJoined) this.send(message)
  }

  /** Unreliable: dropped while the connection is lost. */
  send(message: ToSignalingServer): void {
    if (this.socket?.readyState === WebSocket.OPEN) this.socket.send(JSON.stringify(message))
  }

  close(): void {
    this.isClosed = true
    this.abortController.abort()
    clearInterval(this.pingTimer)
    clearTimeout(this.retryTimer)
    // Code 1000 tells the server that the user has left and won't reconnect.
    this.socket?.close(1000)
  }

  /** Replaces a connection attempt that was started offline, because it may take long to fail. */
  private reconnect(): void {
    if (this.hasJoined) return
    this.socket?.close()
    this.socket = undefined
    this.connect()
  }

  private connect(): void {
    if (this.socket || this.isClosed) return
    clearTimeout(this.retryTimer)
    const socket = new WebSocket(this.url)
    this.socket = socket
    this.hasRecentMessage = true
    this.hasJoined = false
    socket.binaryType = 'arraybuffer'
    socket.onopen = () => this.send({ ...this.joinMessage, heard: this.receivedCount })
    socket.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
      if (this.socket !== socket || this.isClosed) return
      this.hasRecentMessage = true
      this.lostAt = 0
      if (typeof data === 'string') this.handleMessage(JSON.parse(data))
      else this.listener.onBytes(new Uint8Array(data))
    }
    socket.onclose = ({ code }) => {
      if (this.socket === socket) this.handleDisconnect(disconnectReasons[code])
    }
  }

  private handleMessage(message: FromSignalingServer): void {
    if (message.kind === 'joined') {
      if (!message.isBack) {
        this.receivedCount = 0
        this.unackedMessages = new UnackedMessages()
      }
      const lostMessages = this.unackedMessages.ack(message.heard)
      for (const lostMessage of lostMessages) this.send(lostMessage)
      this.hasJoined = true
    } else if (message.kind === 'pong') this.unackedMessages.ack(message.heard)
    else this.receivedCount++
    this.listener.onMessage(message)
  }

  private pingOrDisconnect(): void {
    if (this.hasRecentMessage) this.send({ kind: 'ping', heard: this.receivedCount })
    else this.handleDisconnect()
    this.hasRecentMessage = false
  }

  private handleDisconnect(reason: DisconnectReason = 'unreachable'): void {
    if (this.isClosed) return
    const { socket } = this
    this.socket = undefined
    this.hasJoined = false
    socket?.close()
    if (!this.lostAt) {
      this.lostAt = Date.now()
      this.listener.onConnectionLost()
    }
    const isRejected = reason !== 'unreachable'
    if (isRejected || Date.now() - this.lostAt > reconnectTimeout) {
      this.close()
      this.listener.onEnd(reason)
    } else {
      clearTimeout(this.retryTimer)
      this.retryTimer = setTimeout(() => this.connect(), reconnectDelay)
    }
  }
}
