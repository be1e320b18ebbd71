import { once } from 'node:events'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

/**
 * Does what two commands must not do at once, such as installing packages; whoever comes second waits for the first.
 * The work hands `turn` on to the processes that it starts: should the command be killed, they may live on, and their
 * turn with them.
 */
export async function takeTurn(name, work) {
  const server = await listenFirst(join(tmpdir(), `zorvi-${process.getuid?.()}-${name}`))
  const visitors = []
  server.on('connection', (visitor) => visitors.push(visitor.on('error', () => {})))
  try {
    return work(server._handle.fd)
  } finally {
    server.close()
    for (const visitor of visitors) visitor.destroy()
  }
}

/** Sockets close by themselves when a process is killed, but their files stay: then the next number counts. */
async function listenFirst(path) {
  let isTold = false
  const tell = () => {
    if (!isTold) console.log('Waiting for another command that installs or builds the same…')
    isTold = true
  }
  for (let number = 0; ; number++) {
    const socket = `${path}-${number}`
    const server = createServer().listen(socket)
    try {
      await once(server, 'listening')
      return server
    } catch (problem) {
      if (problem.code !== 'EADDRINUSE') throw problem
    }
    if (await closingOf(socket, tell)) number = -1
  }
}

/** Resolves to false when nobody listens at the socket, otherwise to true, once nobody does any more. */
async function closingOf(socket, tell) {
  // The file is there a moment before somebody listens.
  for (let attempt = 0; attempt < 2; attempt++) {
    const visit = connect(socket).resume()
    try {
      await once(visit, 'connect')
      tell()
      await once(visit, 'close').catch(() => {})
      return true
    } catch {
      await wait(50)
    }
  }
  return false
}
