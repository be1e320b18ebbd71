/*
 * Runs the shared crash tool against a fake reporter that collects reports in a list and keys in
 * an object. The user's data comes from a `StorageService` in the global locator, where the tool
 * looks it up.
 */
import { expect, test } from 'vitest'
import { KeyValueStore } from '../platform/storage/KeyValueStore'
import { FirebaseCrashlyticsTools } from './FirebaseCrashlyticsTools'
import { locator } from './ServiceLocator'
import { StorageService } from './StorageService'

test('reports each distinct error once, with the signed-in user', () => {
  const storage = locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  const reports: string[] = []
  const keys: Record<string, string> = {}
  FirebaseCrashlyticsTools.initialize({
    record: (error, stack) => void reports.push(`${error} ${stack}`),
    setCustomKey: (key, value) => {
      keys[key] = value
    },
    setUserIdentifier: (id) => {
      keys.id = id
    },
  })

  for (const stack of ['here', 'here', 'there']) FirebaseCrashlyticsTools.recordError('Oops', 'test', stack)
  expect(reports).toEqual(['Oops here', 'Oops there'])

  FirebaseCrashlyticsTools.setCrashlyticsUserInfo()
  // Without a stored id nothing is added, so only the type set by `recordError` is there.
  expect(keys).toEqual({ type: 'test' })
  // The empty email makes the tool fall back to the phone number.
  storage.setUserInfoData('{"id":"1","email":"","user_phone":"123","username":"Ana"}')
  FirebaseCrashlyticsTools.setCrashlyticsUserInfo()
  expect(keys).toEqual({ type: 'test', id: '1', user_phone: '123', user_name: 'Ana' })
  FirebaseCrashlyticsTools.clearFirebaseCrashlytics()
  expect(keys).toMatchObject({ id: '', user_phone: '', user_name: '' })
})
