// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { qrModules } from '../../platform/qr/qrCode'
import { ownProfileLink } from './ownProfileLink'

// An empty name gives a link without a query. Emoji are cut by code point, because the `u` flag
// keeps `.` from splitting a surrogate pair.
test.each(['', 'Ana', 'สมชาย ใจดีมาก', '李'.repeat(200), '👩‍🚀'.repeat(60)])(
  'a camera can read the card of "%s"',
  (username) => {
    signInTestUser('ana')
    locator.find(StorageService).setUserInfoData(JSON.stringify({ id: '1000000001', username }))
    expect(qrModules(ownProfileLink(), 'high', 8).length).toBeLessThan(70)
  },
)

// The third name is trimmed before it is cut. With its leading space, the pattern for the last
// word would match all of it and leave nothing.
test.each([
  ['Александр Пушкин', 'Александр'],
  ['Ana', 'Ana'],
  [' Константинопольский', 'Константинополь'],
  ['李'.repeat(200), '李'.repeat(10)],
])('a name that is too long for the card ends behind a whole word: %s', (username, inLink) => {
  signInTestUser('ana')
  locator.find(StorageService).setUserInfoData(JSON.stringify({ id: '1000000001', username }))
  expect(new URL(ownProfileLink()).searchParams.get('user_name')).toBe(inLink)
})
