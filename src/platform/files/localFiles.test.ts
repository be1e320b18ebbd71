import { expect, test } from 'vitest'
import { fileName, isLocalFile, localFiles } from './localFiles'

test.each([
  ['beach.jpg', 'beach.jpg', 'image/jpeg'],
  ['../../etc/passwd', '.._.._etc_passwd', ''],
  ['photo\u202egpj.exe', 'photo_gpj.exe', 'application/octet-stream'],
  ['///', 'file', ''],
])('gives %j a path that ends in a harmless name', async (name, safe, type) => {
  const path = localFiles.add(new Blob(['x']), name)
  expect(isLocalFile(path)).toBe(true)
  expect(path.split('/')).toHaveLength(2)
  expect(fileName(path)).toBe(safe)
  expect(await localFiles.file(path)).toMatchObject({ name: safe, type, size: 1 })
})

test('two picks of one file are two files, and a deleted one is gone', async () => {
  const file = new File(['x'], 'a.png')
  const [first, second] = [localFiles.add(file), localFiles.add(file)]
  await localFiles.delete(first)
  await expect(localFiles.file(first)).rejects.toThrow('File not found')
  expect((await localFiles.file(second)).size).toBe(1)
})
