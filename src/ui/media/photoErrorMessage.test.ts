import { beforeAll, expect, test } from 'vitest'
import { S } from '../../l10n/S'
import { photoErrorMessage } from './photoErrorMessage'

beforeAll(() => S.load('en'))

const inCloud = Object.assign(new File(['beach'], 'beach.jpg'), {
  slice: () => ({ text: () => Promise.reject(new Error('NotReadableError')) }),
})

test.each([
  ['of no photo at all', new File(['Dear diary'], 'beach.jpg'), 'Unsupported file type'],
  ['whose reader did not come', new File(['\0\0\0\x18ftypheic'], 'beach.jpg'), 'Content Failed To Load'],
  ['that is not on the phone', inCloud, 'Content Failed To Load'],
  ['that has gone', new File([], 'beach.jpg'), 'Content Failed To Load'],
])('tells why there is no photo in a file %s', async (_, file, text) => {
  expect(await photoErrorMessage(file)).toBe(text)
})
