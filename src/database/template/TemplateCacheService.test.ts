/*
 * Checks how long cached lists live and which one leaves memory first. The tests write lists
 * straight into the store and read them back through the cache. Before each test the store is
 * emptied and the old service is deleted, so no list is left in memory.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'
import { TemplateCacheService } from './TemplateCacheService'

const store = new KeyValueStore()
const list = (secondsAgo: number) =>
  JSON.stringify({ templates: [{ id: '7' }], timestamp: Date.now() - secondsAgo * 1000 })

beforeEach(() => {
  vi.useFakeTimers()
  store.clear()
  locator.delete(TemplateCacheService)
  locator.put(StorageService, () => new StorageService(store))
})

test('returns a cached list for two hours, then deletes it', () => {
  store.set('template_list_cache_all', list(7199))
  store.set('template_list_cache_old', list(7201))
  // Parses to a number instead of an object, so it counts as no list and its key is removed.
  store.set('template_list_cache_broken', 5)
  const cache = TemplateCacheService.instance
  expect(cache.getAllStorageKeys()).toEqual(['all', 'old', 'broken'])
  expect(cache.getCachedTemplates()?.templates[0]?.templateId).toBe('7')
  expect([cache.getCachedTemplates('old'), cache.getCachedTemplates('broken')]).toEqual([
    undefined,
    undefined,
  ])
  // The first list is now 7201 seconds old, one more than allowed.
  vi.advanceTimersByTime(2000)
  expect(cache.getCachedTemplates()).toBeUndefined()
  expect(cache.getAllStorageKeys()).toEqual([])
})

test('keeps ten lists in memory, and an eleventh replaces the oldest', () => {
  const cache = TemplateCacheService.instance
  for (let code = 0; code <= 10; code++) {
    // List 3 has the oldest timestamp, so it makes room for list 10.
    store.set(`template_list_cache_${code}`, list(code === 3 ? 60 : 30))
    cache.getCachedTemplates(`${code}`)
  }
  // From here on, only lists held in memory can be found.
  store.clear()
  expect(cache.getCachedTemplates('3')).toBeUndefined()
  expect(cache.getCachedTemplates('0')).toBeDefined()
})
