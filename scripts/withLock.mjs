import { once } from 'node:events'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

/**
 * Runs `work` while holding a lock, so that two commands don't install packages at the same time, for example. `work`
 * must be synchronous and pass `lockFd` to its child processes. If the command is killed, they keep the lock until they
 * exit.
 */
export async function withLock(name, work) {
  const server = await acquireLock(join(tmpdir(), `zorvi-${process.getuid?.()}-${name}`))
  const waitingCommands = []
  server.on('connection', (connection) => waitingCommands.push(connection.on('error', () => {})))
  try {
    return work(server._handle.fd)
  } finally {
    server.close()
    for (const connection of waitingCommands) connection.destroy()
  }
}

/** The lock is a Unix socket. Skips socket files that killed processes have left behind. */
async function acquireLock(path) {
  let hasLogged = false
  const logWaiting = () => {
    if (!hasLogged) console.log('Waiting for another command to finish installing or building…')
    hasLogged = true
  }
  for (let number = 0; ; number++) {
    const socketPath = `${path}-${number}`
    const server = createServer().listen(socketPath)
    try {
      await once(server, 'listening')
      return server
    } catch (error) {
      if (error.code !== 'EADDRINUSE') throw error
    }
    // Start over with the first socket file once the lock has been released.
    if (await waitForRelease(socketPath, logWaiting)) number = -1
  }
}

/** Resolves to true once the lock's owner has released it, or to false if the socket file is stale. */
async function waitForRelease(socketPath, onWaiting) {
  // Retry once, because the file exists a moment before its owner accepts connections.
  for (let attempt = 0; attempt < 2; attempt++) {
    const connection = connect(socketPath).resume()
    try {
      await once(connection, 'connect')
      onWaiting()
      await once(connection, 'close').catch(() => {})
      return true
    } catch {
      await wait(50)
    }
  }
  return false
}
