import type { Socket } from 'node:net'
import type { FastifyInstance } from 'fastify'
import { type WebSocket, WebSocketServer } from 'ws'
import { hasAllowedOrigin } from './requireKnownHost'

interface SocketOptions {
  /** In bytes. */
  maxMessageBytes: number
  /** In ms. A connection is terminated if nothing arrives between two pings: phones that go offline don't close it. */
  pingInterval: number
}

export interface ClientConnection {
  /** `schedule` can delay the message, for example until the disk has the data it contains. */
  send(message: string | Uint8Array, schedule?: (send: () => void) => void): void
  close(code?: number): void
  /** Like `setTimeout`, but canceled when the connection closes. */
  runAfter(delay: number, action: () => void): NodeJS.Timeout
}

/** If a method throws, the connection is terminated, without affecting others. */
export interface ConnectionHandler {
  handleMessage(text: string): void
  handleClose(code: number): void
}

/** Limit for messages that a client hasn't read yet. Terminates the connection when exceeded. */
const maxBufferedBytes = 8_000_000
const messageOverheadBytes = 500

/** WebSocket endpoints of the back end. */
export class WebSocketRouter {
  private readonly servers = new Map<string, WebSocketServer>()

  /** `publicUrl` is allowed as origin in addition to this machine's names. */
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
    onConnection: (connection: ClientConnection) => ConnectionHandler,
  ): void {
    const server = new WebSocketServer({
      noServer: true,
      maxPayload: maxMessageBytes,
      // A client that sends many messages at once must not block the others.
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

function terminateWhenUnresponsive(connection: WebSocket, socket: Socket, pingInterval: number): void {
  let lastBytesRead = 0
  const timer = setInterval(() => {
    // A long message on a slow connection can delay the pong, so any received byte counts as a sign of life.
    if (socket.bytesRead === lastBytesRead) connection.terminate()
    lastBytesRead = socket.bytesRead
    connection.ping()
  }, pingInterval)
  connection.on('close', () => clearInterval(timer))
}

function handleConnection(
  socket: WebSocket,
  onConnection: (connection: ClientConnection) => ConnectionHandler,
): void {
  const timers: NodeJS.Timeout[] = []
  let bufferedBytes = 0
  /** Ignore further messages then. If the client closes the connection, those that arrived before are still handled. */
  let isClosedByServer = false
  const terminate = () => {
    isClosedByServer = true
    socket.terminate()
  }
  const terminateOnError = (action: () => void) => {
    try {
      action()
    } catch (error) {
      console.error('Terminated a connection after an error:', error)
      terminate()
    }
  }
  const connection: ClientConnection = {
    send(message, schedule = (send) => send()) {
      const size = message.length + messageOverheadBytes
      bufferedBytes += size
      if (bufferedBytes > maxBufferedBytes) terminate()
      else schedule(() => terminateOnError(() => socket.send(message, () => (bufferedBytes -= size))))
    },
    close(code) {
      isClosedByServer = true
      socket.close(code)
    },
    runAfter(delay, action) {
      timers.push(setTimeout(() => terminateOnError(action), delay))
      return timers.at(-1)!
    },
  }
  terminateOnError(() => {
    const handler = onConnection(connection)
    socket.on('message', (data) => {
      if (!isClosedByServer) terminateOnError(() => handler.handleMessage(String(data)))
    })
    socket.on('close', (code) => {
      for (const timer of timers) clearTimeout(timer)
      terminateOnError(() => handler.handleClose(code))
    })
  })
}
