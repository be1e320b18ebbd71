import type { AddressInfo, Socket } from 'node:net'
import Fastify from 'fastify'
import { expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { Sockets } from './Sockets'

test('waits for a long message on a slow line, and for nobody who says nothing', async () => {
  const app = Fastify()
  const heard: string[] = []
  new Sockets(app).serve('/line', { largestMessage: 100, pulse: 200 }, (connection) =>
    connection.on('message', (data) => heard.push(String(data))),
  )
  await app.listen({ port: 0, host: '127.0.0.1' })
  const { port } = app.server.address() as AddressInfo
  const client = new WebSocket(`ws://127.0.0.1:${port}/line`, { autoPong: false })
  await new Promise((resolve) => client.once('open', resolve))
  const { _socket: line } = client as unknown as { _socket: Socket }

  // A text of 20 letters, and then one after the other.
  line.write(Buffer.from([0x81, 0x80 | 20, 0, 0, 0, 0]))
  for (let i = 0; i < 20; i++) {
    await new Promise((resolve) => setTimeout(resolve, 40))
    line.write('a')
  }
  await vi.waitFor(() => expect(heard).toEqual(['a'.repeat(20)]))
  await vi.waitFor(() => expect(client.readyState).toBe(WebSocket.CLOSED), 5000)
  await app.close()
})
