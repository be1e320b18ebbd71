/*
 * Checks that only a file with readable content in another format is called unsupported, while
 * HEIC, unreadable and empty files get the message for failed loading.
 */
import { beforeAll, expect, test } from 'vitest'
import { S } from '../../l10n/S'
import { photoErrorMessage } from './photoErrorMessage'

beforeAll(() => S.load('en'))

/**
 * Has a size above 0, but reading any slice of it rejects.
 */
const cloudPhoto = Object.assign(new File(['beach'], 'beach.jpg'), {
  slice: () => ({ text: () => Promise.reject(new Error('NotReadableError')) }),
})

test.each([
  ['without a photo', new File(['Dear diary'], 'beach.jpg'), 'Unsupported file type'],
  [
    'in HEIC format without a decoder',
    new File(['\0\0\0\x18ftypheic'], 'beach.jpg'),
    'Content Failed To Load',
  ],
  ['that is still in the cloud', cloudPhoto, 'Content Failed To Load'],
  ['that was deleted', new File([], 'beach.jpg'), 'Content Failed To Load'],
])('shows $2 for a file %s', async (_, file, message) => {
  expect(await photoErrorMessage(file)).toBe(message)
})
