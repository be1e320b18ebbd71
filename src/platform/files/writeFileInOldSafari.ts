export type WriteJob = [folder: string, name: string, content: Blob]

/** Largest part of a file that is read into memory at once. */
const chunkBytes = 4 * 1024 * 1024

/**
 * Writes to a temporary file and then moves it into place. For Safari before 26, which can only write files in place,
 * and only in a worker.
 */
export async function writeFileInOldSafari(...[folderName, name, content]: WriteJob): Promise<void> {
  const root = await navigator.storage.getDirectory()
  const folder = await root.getDirectoryHandle(folderName)
  const tempName = `${crypto.randomUUID()}.crswap`
  const file = (await folder.getFileHandle(tempName, { create: true })) as MovableFile
  try {
    const handle = await file.createSyncAccessHandle()
    try {
      for (let at = 0; at < content.size; at += chunkBytes)
        handle.write(await content.slice(at, at + chunkBytes).arrayBuffer(), { at })
      if (handle.getSize() !== content.size) throw new Error('The file was not written completely.')
    } finally {
      handle.close()
    }
    await file.move(folder, name)
  } catch (error) {
    await folder.removeEntry(tempName)
    throw error
  }
}

type MovableFile = FileSystemFileHandle & {
  move(folder: FileSystemDirectoryHandle, name: string): Promise<void>
}
