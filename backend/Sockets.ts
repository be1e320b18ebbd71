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
      server.handleUpgrade(request, socket, head, (connection) => server.emit('connection', connection))
    })
  }

  serve(
    path: string,
    { largestMessage, pulse }: Options,
    onConnection: (connection: WebSocket) => void,
  ): void {
    const server = new WebSocketServer({ noServer: true, maxPayload: largestMessage })
    const silent = new WeakSet<WebSocket>()
    this.servers.set(path, server)
    server.on('connection', (connection) => {
      for (const sign of ['message', 'pong']) connection.on(sign, () => silent.delete(connection))
      connection.on('error', () => connection.terminate())
      onConnection(connection)
    })
    const sweep = setInterval(() => {
      for (const connection of server.clients) {
        if (silent.has(connection)) connection.terminate()
        silent.add(connection)
        connection.ping()
      }
    }, pulse)
    this.app.addHook('preClose', async () => {
      clearInterval(sweep)
      for (const connection of server.clients) connection.terminate()
      server.close()
    })
  }
}
