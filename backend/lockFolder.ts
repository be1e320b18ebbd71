import { rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { join, relative } from 'node:path'

/**
 * Two processes that write one state would lose each other's changes. Resolves to false while another one is at work
 * in the folder; a process that was killed leaves no claim.
 */
export async function lockFolder(folder: string): Promise<boolean> {
  // Relative, because the address of a socket has to be short.
  const socket = relative('.', join(folder, 'in-use'))
  const isTaken = await new Promise<boolean>((resolve) => {
    const visit = connect(socket, () => {
      visit.destroy()
      resolve(true)
    })
    visit.once('error', () => resolve(false))
  })
  if (isTaken) return false
  rmSync(socket, { force: true })
  return new Promise((resolve) => {
    const server = createServer().listen(socket, () => resolve(true))
    // Some disks hold no sockets, as those of Windows in WSL: there, nobody keeps another one out.
    server.once('error', ({ code }: NodeJS.ErrnoException) => resolve(code !== 'EADDRINUSE'))
    server.unref()
  })
}
