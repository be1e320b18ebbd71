/*
 * Covers two sources of people to invite: phone contacts, which get a trimmed name and an index
 * letter, and back-end JSON, which has to survive being stored and read again.
 */
import { expect, test } from 'vitest'
import { loadPinyin } from '../../platform/pinyin/Pinyin'
import { AppUserAddressBook } from './AppUserAddressBook'
import { SearchUserBean } from './SearchUserBean'

test.each([
  [' 张三 ', 'Z'],
  ['吕布', 'L'],
  ['anna', 'A'],
  ['7 Up', '#'],
  ['Émile', '#'],
  ['かな', '#'],
  ['', '#'],
])('"%s" is listed under %s', async (displayName, firstLetter) => {
  const phones = ['', ' ', '+86 13 0']
  const contact = AppUserAddressBook.fromContact({ displayName, phones, emails: [] }, await loadPinyin())
  expect(contact).toMatchObject({ name: displayName.trim(), firstLetter, phone: '+86130', email: '' })
})

test('somebody who can be invited is read from the back end, and again from what was kept', () => {
  const found = SearchUserBean.fromJson({ user_name: 'Ben', appUserName: '', cannot_be_invited: false })
  expect(found).toMatchObject({ appUserName: 'Ben', isInvited: false, isLocal: true, isSelected: false })
  found.isSelected = true
  // `isSelected` was set to true first, because a lost false would go unnoticed: false is also
  // what reading fills in.
  expect(SearchUserBean.fromJson(JSON.parse(JSON.stringify(found)))).toEqual(found)
  const copy = found.copyWith({ user_phone: '1' })
  // Deselecting the copy must leave the original selected.
  copy.isSelected = false
  expect(found.isSelected).toBe(true)
  expect(() => SearchUserBean.fromJson({ user_name: 7 })).toThrow('user_name')
})
