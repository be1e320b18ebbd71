import { expect, test } from 'vitest'
import { isAddress } from './EnvironmentSection'
import { shownValue } from './masked'

test.each([
  ['https://api.zorvi.test', true],
  ['HTTPS://API.zorvi.test/v1', true],
  ['ftp://api.zorvi.test', false],
  ['api.zorvi.test', false],
  ['https:api.zorvi.test', false],
  ['https://', false],
])('%s can be the address of a back end: %s', (text, expected) => {
  expect(isAddress(text)).toBe(expected)
})

test('credentials are never shown whole', () => {
  expect(shownValue('defaultPage', 'chat')).toBe('chat')
  expect(shownValue('teenModePassword', '1234')).toBe('••••')
  expect(shownValue('token', 'abcd-a-long-secret-wxyz')).toBe('abcd••••••••wxyz')
})
