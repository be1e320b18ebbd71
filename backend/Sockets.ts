import type { Socket } from 'node:net'
import type { FastifyInstance } from 'fastify'
import { type WebSocket, WebSocketServer } from 'ws'
import { hasAllowedOrigin } from './requireKnownHost'

interface SocketOptions {
  /** In bytes. */
  maxMessageBytes: number
  /** A phone that went out of reach says no goodbye: who misses two of these, in milliseconds, is gone. */
  pingInterval: number
}

/** One client's line, for whoever serves it. */
export interface ClientConnection {
  /** `once` says when it may go out; without it, that is now. */
  send(message: string | Uint8Array, once?: (act: () => void) => void): void
  close(code?: number): void
  /** Unless the line has ended by then. */
  runAfter(time: number, act: () => void): NodeJS.Timeout
}

/** What a client's messages come to. A throw ends its line, and nothing else. */
export interface ConnectionHandler {
  handleMessage(text: string): void
  handleClose(code: number): void
}

/** So much may wait for a client that doesn't read it, in bytes; what each message costs besides counts as well. */
const maxBufferedBytes = 8_000_000
const messageOverheadBytes = 500

/** The addresses at which the back end holds a line to each client. */
export class Sockets {
  private readonly servers = new Map<string, WebSocketServer>()

  /** `address` is where people reach the app, besides the names of this machine. */
  constructor(
    private readonly app: FastifyInstance,
    private readonly publicUrl?: string,
  ) {
    app.server.on('upgrade', (request, socket, head) => {
      const server = this.servers.get(request.url?.split('?')[0] ?? '')
      if (!server) return socket.destroy()
      server.handleUpgrade(request, socket, head, (connection) =>
        server.emit('connection', connection, request),
      )
    })
  }

  serve(
    path: string,
    { maxMessageBytes, pingInterval }: SocketOptions,
    onConnection: (wire: ClientConnection) => ConnectionHandler,
  ): void {
    const server = new WebSocketServer({
      noServer: true,
      maxPayload: maxMessageBytes,
      // Somebody's many messages take turns with those of the others.
      allowSynchronousEvents: false,
      verifyClient: ({ req }, done) => done(hasAllowedOrigin(req.headers, this.publicUrl), 403),
    })
    this.servers.set(path, server)
    server.on('connection', (connection, { socket }) => {
      connection.on('error', () => connection.terminate())
      terminateWhenUnresponsive(connection, socket, pingInterval)
      handleConnection(connection, onConnection)
    })
    this.app.addHook('preClose', async () => {
      for (const connection of server.clients) connection.terminate()
      server.close()
    })
  }
}

function terminateWhenUnresponsive(connection: WebSocket, socket: Socket, pulse: number): void {
  let heard = 0
  const watch = setInterval(() => {
    // On a slow line, a long message takes longer than that: each bit of it is a sign of life.
    if (socket.bytesRead === heard) connection.terminate()
    heard = socket.bytesRead
    connection.ping()
  }, pulse)
  connection.on('close', () => clearInterval(watch))
}

function handleConnection(
  connection: WebSocket,
  onConnection: (wire: ClientConnection) => ConnectionHandler,
): void {
  const timers: NodeJS.Timeout[] = []
  let unread = 0
  /** By this side: what the other one has said before it went is still to be heard. */
  let isEnded = false
  const cut = () => {
    isEnded = true
    connection.terminate()
  }
  const guard = (act: () => void) => {
    try {
      act()
    } catch (error) {
      console.error('What came along a line could not be dealt with, and it was ended:', error)
      cut()
    }
  }
  const wire: ClientConnection = {
    send(message, once = (act) => act()) {
      const size = message.length + messageOverheadBytes
      unread += size
      if (unread > maxBufferedBytes) cut()
      else once(() => guard(() => connection.send(message, () => (unread -= size))))
    },
    close(code) {
      isEnded = true
      connection.close(code)
    },
    runAfter(time, act) {
      timers.push(setTimeout(() => guard(act), time))
      return timers.at(-1)!
    },
  }
  guard(() => {
    const served = onConnection(wire)
    connection.on('message', (data) => {
      if (!isEnded) guard(() => served.handleMessage(String(data)))
    })
    connection.on('close', (code) => {
      for (const timer of timers) clearTimeout(timer)
      guard(() => served.handleClose(code))
    })
  })
}
