/*
 * Checks how `importedPhotos` recognizes a photo that is added twice, before and after its local
 * file is deleted.
 */
import { expect, test, vi } from 'vitest'
import { localFiles } from '../../../platform/files/localFiles'
import { importedPhotos } from './importedPhotos'

vi.mock('../../../platform/media/normalizePhoto', () => ({ normalizePhoto: async (file: File) => file }))

/**
 * Creates a new File each time, so a match must come from name and content, not from object
 * identity.
 */
const createPhoto = () => new File(['beach'], 'beach.png')

test('adding the same photo again returns the same path, unless the file was deleted', async () => {
  const [first] = await importedPhotos.add([createPhoto()])
  expect(await importedPhotos.add([createPhoto()])).toEqual([first])

  await localFiles.delete(first!)
  const [again] = await importedPhotos.add([createPhoto()])
  expect(await (await localFiles.file(again!)).text()).toBe('beach')
})
