/*
 * Checks which photos count as a user's recent ones, and that a file keeps a single row, however
 * often and by whomever it's picked. Photos are added to `localFiles` first, and the path they get
 * there identifies them in the helper.
 */
import { expect, test, vi } from 'vitest'
import { localFiles } from '../platform/files/localFiles'
import { openTestDatabase } from './testing/testDatabase'
import { UploadsHelper } from './UploadsHelper'

const photo = (content: string) => localFiles.add(new File([content], 'photo.jpg'))

test('returns the ten photos of a user that were picked last, even if another user picked them again', async () => {
  await openTestDatabase()
  // Fakes only the date, so that real timers still run for asynchronous work.
  vi.useFakeTimers({ toFake: ['Date'], now: 1000 })
  const paths = Array.from({ length: 12 }, (_, index) => photo(`${index}`))
  for (const path of paths) {
    vi.advanceTimersByTime(1)
    await UploadsHelper.upsertUploadsByLocalPath('ana', path)
  }
  vi.advanceTimersByTime(1)
  await UploadsHelper.upsertUploadsByLocalPath('ben', paths[0]!)

  const recent = await UploadsHelper.getMyRecentUploads('ana')
  // The photos were picked at 1001 to 1012 ms, and the first again at 1013. With a limit of ten,
  // that leaves the first and indexes 11 down to 3.
  expect(recent.map(({ localPath }) => localPath)).toEqual([paths[0], ...paths.slice(3).reverse()])
  expect(await UploadsHelper.getMyRecentUploads('ben')).toEqual([])
  vi.useRealTimers()
})

test('stores one row per file, which keeps its first user and gallery id', async () => {
  await openTestDatabase()
  const path = photo('abc')
  await Promise.all([1, 2].map(() => UploadsHelper.upsertUploadsByLocalPath('chloe', path)))
  await UploadsHelper.upsertUploadsByLocalPath('dan', path, 'gallery-1')
  await UploadsHelper.upsertUploadsByLocalPath('dan', path, 'gallery-2')

  expect(await UploadsHelper.getMyRecentUploads('chloe')).toMatchObject([
    { localFileMd5: '900150983cd24fb0d6963f7d28e17f72', size: 3, mediaStoreId: 'gallery-1' },
  ])
  // Getting the file fails before the transaction starts, so no row is stored.
  await expect(UploadsHelper.upsertUploadsByLocalPath('chloe', 'local:gone/photo.jpg')).rejects.toThrow()
  expect(await UploadsHelper.getUploadsByLocalPath('local:gone/photo.jpg')).toBeUndefined()
})
