/*
 * Checks two helpers of the developer pages: which texts count as HTTP URLs, and how the key and
 * length of a stored value decide its masking.
 */
import { expect, test } from 'vitest'
import { isHttpUrl } from './EnvironmentSection'
import { maskIfProtected } from './maskSecret'

test.each([
  ['https://api.zorvi.test', true],
  ['HTTPS://API.zorvi.test/v1', true],
  ['ftp://api.zorvi.test', false],
  ['api.zorvi.test', false],
  ['https:api.zorvi.test', false],
  ['https://', false],
])('isHttpUrl(%s) returns %s', (text, expected) => {
  expect(isHttpUrl(text)).toBe(expected)
})

test('masks credentials, but no other values', () => {
  expect(maskIfProtected('defaultPage', 'chat')).toBe('chat')
  // Below 16 characters, each one becomes a dot.
  expect(maskIfProtected('teenModePassword', '1234')).toBe('••••')
  // These 23 characters keep 4 at each end. The 8 dots between them don't tell the length.
  expect(maskIfProtected('token', 'abcd-a-long-secret-wxyz')).toBe('abcd••••••••wxyz')
})
