import type { FastifyInstance } from 'fastify'
import { type WebSocket, WebSocketServer } from 'ws'

interface Options {
  /** In bytes. */
  largestMessage: number
  /** A phone that went out of reach says no goodbye: who misses two of these, in milliseconds, is gone. */
  pulse: number
}

/** The addresses at which the back end holds a line to each client. */
export class Sockets {
  private readonly servers = new Map<string, WebSocketServer>()

  constructor(private readonly app: FastifyInstance) {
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
    { largestMessage, pulse }: Options,
    onConnection: (connection: WebSocket) => void,
  ): void {
    const server = new WebSocketServer({ noServer: true, maxPayload: largestMessage })
    this.servers.set(path, server)
    server.on('connection', (connection, { socket }) => {
      let heard = 0
      const watch = setInterval(() => {
        // On a slow line, a long message takes longer than that: each bit of it is a sign of life.
        if (socket.bytesRead === heard) connection.terminate()
        heard = socket.bytesRead
        connection.ping()
      }, pulse)
      connection.on('close', () => clearInterval(watch))
      connection.on('error', () => connection.terminate())
      onConnection(connection)
    })
    this.app.addHook('preClose', async () => {
      for (const connection of server.clients) connection.terminate()
      server.close()
    })
  }
}
