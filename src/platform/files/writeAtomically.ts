/** The name of a folder of this app's, that of the file, and what it shall hold. */
export type WriteJob = [folder: string, name: string, content: Blob]

/** Read into memory at once, in bytes. */
const chunkBytes = 4 * 1024 * 1024

/**
 * For workers in Safari before 26, which writes nowhere else, and only into the file itself: it takes its place once it is
 * whole.
 */
export async function writeAtomically(...[folderName, name, content]: WriteJob): Promise<void> {
  const root = await navigator.storage.getDirectory()
  const folder = await root.getDirectoryHandle(folderName)
  const draft = `${crypto.randomUUID()}.crswap`
  const file = (await folder.getFileHandle(draft, { create: true })) as MovableFile
  try {
    const disk = await file.createSyncAccessHandle()
    try {
      for (let at = 0; at < content.size; at += chunkBytes)
        disk.write(await content.slice(at, at + chunkBytes).arrayBuffer(), { at })
      if (disk.getSize() !== content.size) throw new Error('The disk has not taken it all.')
    } finally {
      disk.close()
    }
    await file.move(folder, name)
  } catch (error) {
    await folder.removeEntry(draft)
    throw error
  }
}

type MovableFile = FileSystemFileHandle & {
  move(folder: FileSystemDirectoryHandle, name: string): Promise<void>
}
