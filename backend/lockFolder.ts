import { rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { join, relative } from 'node:path'

/**
 * Prevents two processes from writing to the same data folder, where they would overwrite each other's changes.
 * Resolves to false if another process has the lock. The lock is a Unix socket, so it is released even if its process
 * is killed.
 */
export async function lockFolder(folder: string): Promise<boolean> {
  // Relative, because the path of a Unix socket is limited to about 100 characters.
  const socketPath = relative('.', join(folder, 'in-use'))
  const isLocked = await new Promise<boolean>((resolve) => {
    const client = connect(socketPath, () => {
      client.destroy()
      resolve(true)
    })
    client.once('error', () => resolve(false))
  })
  if (isLocked) return false
  rmSync(socketPath, { force: true })
  return new Promise((resolve) => {
    const server = createServer().listen(socketPath, () => resolve(true))
    // Some file systems don't support sockets, such as Windows drives in WSL. The folder stays unlocked there.
    server.once('error', ({ code }: NodeJS.ErrnoException) => resolve(code !== 'EADDRINUSE'))
    server.unref()
  })
}
