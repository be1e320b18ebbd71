/*
 * Writes raw JSON to an in-memory store and checks what the typed getters make of it.
 */
import { expect, test } from 'vitest'
import { KeyValueStore } from '../platform/storage/KeyValueStore'
import { StorageService } from './StorageService'

const empty = () => new StorageService(new KeyValueStore())

test('reads numbers in a login as text', () => {
  const storage = empty()
  storage.setLoginData('{"access_token":"t","user_id":42,"id":"extra"}')
  expect(storage.getLoginData()).toMatchObject({ access_token: 't', user_id: '42' })
})

test('ignores a profile with an invalid flag, except for the id from the login', () => {
  const storage = empty()
  storage.setLoginData('{"access_token":"t","user_id":42}')
  // The numeric flag makes the whole record unreadable, so its id 1 is lost too and the login's 42
  // is used.
  storage.setUserInfoData('{"id":1,"is_active":1}')
  expect(storage.getUserInfoData()).toEqual({ id: '42' })
})
