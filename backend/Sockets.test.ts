/*
 * Tests the WebSocket lines over real connections to a Fastify server on this machine. Each test
 * registers a handler with `serve`, connects a `ws` client and observes what the handler hears and
 * whether the line stays open. Some tests write to or end the client's TCP socket directly, to
 * imitate slow and broken networks.
 */
import type { AddressInfo, Socket } from 'node:net'
import Fastify, { type FastifyInstance } from 'fastify'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type ClientOptions, WebSocket } from 'ws'
import { Sockets } from './Sockets'

let app: FastifyInstance
let sockets: Sockets
beforeEach(() => {
  app = Fastify()
  sockets = new Sockets(app, 'https://app.zorvi.test')
})
afterEach(async () => {
  await app.close()
  vi.restoreAllMocks()
})

/** Resolves when the line stands, or was refused. */
async function connect(options: ClientOptions = {}): Promise<WebSocket> {
  // Listens only now, because `serve` adds a hook and Fastify accepts no hooks once it is
  // listening. Later calls within a test share the server.
  if (!app.server.listening) await app.listen({ port: 0, host: '127.0.0.1' })
  const { port } = app.server.address() as AddressInfo
  const client = new WebSocket(`ws://127.0.0.1:${port}/line`, options)
  await new Promise((resolve) => client.once('open', resolve).once('error', resolve))
  return client
}

test('waits for a long message on a slow line, and for nobody who says nothing', async () => {
  const heard: string[] = []
  sockets.serve('/line', { maxMessageBytes: 100, pingInterval: 200 }, () => ({
    handleMessage: (text) => heard.push(text),
    handleClose() {},
  }))
  // Without automatic pongs, only the letters written below count as signs of life.
  const client = await connect({ autoPong: false })
  const { _socket: line } = client as unknown as { _socket: Socket }

  // A text of 20 letters, and then one after the other.
  line.write(Buffer.from([0x81, 0x80 | 20, 0, 0, 0, 0]))
  // Takes at least 800 ms, about four ping intervals. Each interval sees new bytes, so the line
  // must survive although no message is complete yet.
  for (let i = 0; i < 20; i++) {
    await new Promise((resolve) => setTimeout(resolve, 40))
    line.write('a')
  }
  await vi.waitFor(() => expect(heard).toEqual(['a'.repeat(20)]))
  // Nothing arrives any more, so `bytesRead` stays the same from one ping to the next and the line
  // is terminated.
  await vi.waitFor(() => expect(client.readyState).toBe(WebSocket.CLOSED), 5000)
})

test('hears what was said just before the line was cut', async () => {
  const heard: string[] = []
  sockets.serve('/line', { maxMessageBytes: 100, pingInterval: 30_000 }, () => ({
    handleMessage: (text) => heard.push(text),
    handleClose: () => heard.push('end'),
  }))
  const client = await connect()
  for (const text of ['one', 'two', 'three']) client.send(text)
  ;(client as unknown as { _socket: Socket })._socket.end()
  // The server reads one message per turn, so some may still wait when the socket ends. They must
  // be handled before `handleClose`, because it wasn't this side that ended the line.
  await vi.waitFor(() => expect(heard).toEqual(['one', 'two', 'three', 'end']))
})

test('what goes wrong with a line ends it, and no other; so does what nobody reads', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const fail = () => {
    throw new Error('As it was asked for')
  }
  sockets.serve('/line', { maxMessageBytes: 100, pingInterval: 30_000 }, (wire) => ({
    handleMessage(text) {
      if (text === 'now') fail()
      if (text === 'later') wire.runAfter(0, fail)
      // Each message counts as 100,500 bytes including overhead. None is released during this
      // loop, so the 80th brings the sum to 8,040,000 and exceeds the limit of 8,000,000.
      if (text === 'much') for (let i = 0; i < 100; i++) wire.send('a'.repeat(100_000))
      else wire.send(text)
    },
    handleClose: fail,
  }))
  const other = await connect()
  for (const text of ['now', 'later', 'much']) {
    const client = await connect()
    client.send(text)
    await vi.waitFor(() => expect(client.readyState).toBe(WebSocket.CLOSED))
  }
  const answer = new Promise((resolve) => other.once('message', resolve))
  other.send('Still there?')
  expect(String(await answer)).toBe('Still there?')
  other.close()
  // 'now' and 'later' log two errors each, one from the message or timer and one from
  // `handleClose`. 'much' and the other client only log the one from `handleClose`, which makes
  // six.
  await vi.waitFor(() => expect(log).toHaveBeenCalledTimes(6))
})

// The second and third rows differ from the last in more than the host: a page whose `origin`
// matches its `host` header is still refused if the app isn't reached under that name.
test.each([
  ['a program', {}, true],
  ['the app at another port', { origin: 'http://localhost:5173' }, true],
  ['the app where people reach it', { origin: 'https://app.zorvi.test', host: 'app.zorvi.test' }, true],
  ['a page elsewhere', { origin: 'https://localhost.elsewhere.test' }, false],
  ['a page that others have written', { origin: 'null' }, false],
  [
    'a page that calls this machine its own',
    { origin: 'http://elsewhere.test', host: 'elsewhere.test' },
    false,
  ],
])('whether %s is let in: %o, %s', async (_, headers, isLetIn) => {
  sockets.serve('/line', { maxMessageBytes: 100, pingInterval: 30_000 }, () => ({
    handleMessage() {},
    handleClose() {},
  }))
  // A refused handshake makes `connect` resolve as well, but with a client that isn't open.
  expect((await connect({ headers })).readyState === WebSocket.OPEN).toBe(isLetIn)
})
