/*
 * Checks how local files are named, kept apart, and saved on disk for several owners. The first
 * tests need only memory, while the last one fakes the browser's file system and reloads the
 * module to simulate a restart.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { fileName, isLocalFile, localFiles } from './localFiles'

afterEach(() => vi.unstubAllGlobals())

// The third name contains a character that reverses the text after it, so it would be displayed as
// "photoexe.jpg". The last one consists only of replaced characters and gets the default name.
test.each([
  ['beach.jpg', 'beach.jpg', 'image/jpeg'],
  ['../../etc/passwd', '.._.._etc_passwd', ''],
  ['photo\u202egpj.exe', 'photo_gpj.exe', 'application/octet-stream'],
  ['///', 'file', ''],
])('sanitizes the file name %j to %j', async (name, safeName, type) => {
  const path = localFiles.add(new Blob(['x']), name)
  expect(isLocalFile(path)).toBe(true)
  // The only slash separates the key from the name.
  expect(path.split('/')).toHaveLength(2)
  expect(fileName(path)).toBe(safeName)
  expect(await localFiles.file(path)).toMatchObject({ name: safeName, type, size: 1 })
})

test('adds a file twice as two files, and keeps the second when the first is deleted', async () => {
  const file = new File(['x'], 'a.png')
  const [first, second] = [localFiles.add(file), localFiles.add(file)]
  await localFiles.delete(first)
  await expect(localFiles.file(first)).rejects.toThrow('File not found')
  expect((await localFiles.file(second)).size).toBe(1)
})

test('finds a persisted file after a restart until its last owner has released it', async () => {
  const disk = new Map<string, Blob>()
  const folder = {
    // Every subfolder is the same folder, so all files share one map.
    getDirectoryHandle: async () => folder,
    getFileHandle: async (name: string, { create = false } = {}) => {
      if (!disk.has(name) && !create) throw new Error('NotFoundError')
      return {
        getFile: async () => disk.get(name) ?? new Blob(),
        createWritable: async () =>
          new WritableStream({ write: (part) => void disk.set(name, new Blob([part])) }),
      }
    },
    removeEntry: async (name: string) => void disk.delete(name),
    keys: () => disk.keys(),
  }
  vi.stubGlobal('navigator', { storage: { getDirectory: async () => folder } })
  const path = localFiles.add(new File(['x'], 'a.png'))
  await localFiles.persist(path, '.flat')
  await localFiles.persist(path, '.club')
  await localFiles.releasePersisted(path, '.flat')

  // The new module instance starts with empty maps, so the file must come from disk.
  vi.resetModules()
  const { localFiles: reloadedFiles } = await import('./localFiles')
  expect(await (await reloadedFiles.file(path)).text()).toBe('x')
  // This also drops the file from memory, since it was read from disk.
  await reloadedFiles.releasePersisted(path, '.club')
  await expect(reloadedFiles.file(path)).rejects.toThrow('File not found')
})
