/*
 * Checks that `photoLibrary` hands out a known path while its file exists, and a readable one
 * after it was deleted.
 */
import { expect, test, vi } from 'vitest'
import { localFiles } from '../../../platform/files/localFiles'
import { photoLibrary } from './photoLibrary'

vi.mock('../../../platform/media/normalizePhoto', () => ({ normalizePhoto: async (file: File) => file }))

/**
 * Builds a separate File per call, with equal name and bytes, as a second pick would.
 */
const beach = () => new File(['beach'], 'beach.png')

test('a photo that is picked again is the same one, unless that has gone from the phone', async () => {
  const [first] = await photoLibrary.add([beach()])
  expect(await photoLibrary.add([beach()])).toEqual([first])

  await localFiles.delete(first!)
  const [again] = await photoLibrary.add([beach()])
  expect(await (await localFiles.file(again!)).text()).toBe('beach')
})
