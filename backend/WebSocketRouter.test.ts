/*
 * Each test starts a real server on a local port and talks to it through real client connections.
 * A test first registers `/line` with `serve`, then calls `connect`, which starts listening at the
 * first call. That order matters, because `serve` adds a Fastify hook, and Fastify refuses hooks
 * once it listens. Closing the app terminates the clients that are still connected.
 */
import type { AddressInfo, Socket } from 'node:net'
import Fastify, { type FastifyInstance } from 'fastify'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type ClientOptions, WebSocket } from 'ws'
import { WebSocketRouter } from './WebSocketRouter'

let app: FastifyInstance
let sockets: WebSocketRouter
beforeEach(() => {
  app = Fastify()
  sockets = new WebSocketRouter(app, 'https://app.zorvi.test')
})
afterEach(async () => {
  await app.close()
  vi.restoreAllMocks()
})

/** Resolves once the connection is open or was refused. */
async function connect(options: ClientOptions = {}): Promise<WebSocket> {
  if (!app.server.listening) await app.listen({ port: 0, host: '127.0.0.1' })
  const { port } = app.server.address() as AddressInfo
  const client = new WebSocket(`ws://127.0.0.1:${port}/line`, options)
  // A refused handshake emits `error`, which resolves as well, so callers have to check
  // `readyState`.
  await new Promise((resolve) => client.once('open', resolve).once('error', resolve))
  return client
}

test('disconnects a silent client, but not during a message that takes longer than the ping interval', async () => {
  const received: string[] = []
  sockets.serve('/line', { maxMessageBytes: 100, pingInterval: 200 }, () => ({
    handleMessage: (text) => received.push(text),
    handleClose() {},
  }))
  const client = await connect({ autoPong: false })
  // `send` would write the whole message at once, so the test writes to the socket below it.
  const { _socket: socket } = client as unknown as { _socket: Socket }

  // Frame header of a text message with 20 characters, which then arrive one by one.
  socket.write(Buffer.from([0x81, 0x80 | 20, 0, 0, 0, 0]))
  // Takes at least 20 × 40 = 800 ms, about four ping intervals. No pong is sent, but some five
  // bytes arrive per interval, so `bytesRead` keeps changing.
  for (let i = 0; i < 20; i++) {
    await new Promise((resolve) => setTimeout(resolve, 40))
    socket.write('a')
  }
  await vi.waitFor(() => expect(received).toEqual(['a'.repeat(20)]))
  // Now nothing arrives anymore, so one of the next two pings finds `bytesRead` unchanged and
  // terminates the connection.
  await vi.waitFor(() => expect(client.readyState).toBe(WebSocket.CLOSED), 5000)
})

test('handles messages that arrived before the client closed the connection', async () => {
  const received: string[] = []
  sockets.serve('/line', { maxMessageBytes: 100, pingInterval: 30_000 }, () => ({
    handleMessage: (text) => received.push(text),
    handleClose: () => received.push('end'),
  }))
  const client = await connect()
  // The server handles these one at a time, so some can still be queued when the socket ends.
  // "end" must come last nevertheless.
  for (const text of ['one', 'two', 'three']) client.send(text)
  ;(client as unknown as { _socket: Socket })._socket.end()
  await vi.waitFor(() => expect(received).toEqual(['one', 'two', 'three', 'end']))
})

test('an error or too many unread messages terminate a connection without affecting others', async () => {
  const errorLog = vi.spyOn(console, 'error').mockImplementation(() => {})
  const throwError = () => {
    throw new Error('Expected by the test')
  }
  sockets.serve('/line', { maxMessageBytes: 100, pingInterval: 30_000 }, (connection) => ({
    handleMessage(text) {
      if (text === 'now') throwError()
      if (text === 'later') connection.runAfter(0, throwError)
      // Each message counts as 100,500 bytes, so the 80th brings the total to 8,040,000 and
      // exceeds the limit of 8,000,000. This terminates the connection without logging an error.
      if (text === 'much') for (let i = 0; i < 100; i++) connection.send('a'.repeat(100_000))
      else connection.send(text)
    },
    handleClose: throwError,
  }))
  const otherClient = await connect()
  for (const text of ['now', 'later', 'much']) {
    const client = await connect()
    client.send(text)
    await vi.waitFor(() => expect(client.readyState).toBe(WebSocket.CLOSED))
  }
  // Listens before sending, so that the reply can't be missed.
  const reply = new Promise((resolve) => otherClient.once('message', resolve))
  otherClient.send('Still there?')
  expect(String(await reply)).toBe('Still there?')
  otherClient.close()
  // Two errors while handling messages, and one when each of the four connections closes.
  await vi.waitFor(() => expect(errorLog).toHaveBeenCalledTimes(6))
})

// In the last case, origin and host agree with each other, which must not be enough.
test.each([
  ['a program without an origin', {}, true],
  ['the app at another port', { origin: 'http://localhost:5173' }, true],
  ['the app at its public URL', { origin: 'https://app.zorvi.test', host: 'app.zorvi.test' }, true],
  ['another website', { origin: 'https://localhost.elsewhere.test' }, false],
  ['a sandboxed third-party page', { origin: 'null' }, false],
  [
    'a website whose host name resolves to this machine',
    { origin: 'http://elsewhere.test', host: 'elsewhere.test' },
    false,
  ],
])('checks the origin of %s: %o → accepted: %s', async (_, headers, isAccepted) => {
  sockets.serve('/line', { maxMessageBytes: 100, pingInterval: 30_000 }, () => ({
    handleMessage() {},
    handleClose() {},
  }))
  expect((await connect({ headers })).readyState === WebSocket.OPEN).toBe(isAccepted)
})
