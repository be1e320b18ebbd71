// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { qrModules } from '../../platform/qr/qrCode'
import { ownContactLink } from './ownContactLink'

// Encoded, a Thai letter takes nine characters, so the third name would make a query of 119 and
// loses its last word.
test.each(['', 'Ana', 'สมชาย ใจดีมาก', '李'.repeat(200), '👩‍🚀'.repeat(60)])(
  'keeps the QR code coarse enough for a camera if the name is "%s"',
  (username) => {
    signInTestUser('ana')
    locator.find(StorageService).setUserInfoData(JSON.stringify({ id: '1000000001', username }))
    expect(qrModules(ownContactLink(), 'high', 8).length).toBeLessThan(70)
  },
)

// `user_name=` takes ten of the 100 characters. The first name needs 91, at six per Cyrillic
// letter and one for the space, so its last word goes. Ten 李 take exactly 90 and stay.
test.each([
  ['Александр Пушкин', 'Александр'],
  ['Ana', 'Ana'],
  [' Константинопольский', 'Константинополь'],
  ['李'.repeat(200), '李'.repeat(10)],
])('shortens long names to whole words, or else to characters: %s → %s', (username, nameInLink) => {
  signInTestUser('ana')
  locator.find(StorageService).setUserInfoData(JSON.stringify({ id: '1000000001', username }))
  expect(new URL(ownContactLink()).searchParams.get('user_name')).toBe(nameInLink)
})
