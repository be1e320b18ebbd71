/*
 * Checks how a phone contact becomes a list entry, with pinyin loaded so that Chinese names get a
 * letter.
 */
import { expect, test } from 'vitest'
import { loadPinyin } from '../../platform/pinyin/Pinyin'
import { AppUserAddressBook } from './AppUserAddressBook'

test.each([
  [' 张三 ', 'Z'],
  ['吕布', 'L'],
  ['anna', 'A'],
  ['7 Up', '#'],
  ['Émile', '#'],
  ['かな', '#'],
  ['', '#'],
])('"%s" is listed under %s', async (displayName, firstLetter) => {
  // Blank entries are passed over, and the third loses its inner spaces.
  const phones = ['', ' ', '+86 13 0']
  const contact = AppUserAddressBook.fromContact({ displayName, phones, emails: [] }, await loadPinyin())
  expect(contact).toMatchObject({ name: displayName.trim(), firstLetter, phone: '+86130', email: '' })
})
