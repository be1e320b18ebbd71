/*
 * Measures how many seconds before a fixed noon in UTC a task counts as started. A timestamp
 * without an offset is read in the given zone: 20:58:45 in Tokyo is 11:58:45 UTC, so 75 seconds.
 * Unusable timestamps give 0.
 */
import { expect, test } from 'vitest'
import { taskStartTime } from './taskStartTime'

const now = Date.parse('2030-07-01T12:00:00Z')
/**
 * Without an offset, in the zone of the machine that runs the test, which is the fallback for
 * unknown zones.
 */
const localTime = new Date(now).toLocaleString('sv-SE')

test.each([
  ['Asia/Tokyo', { created_at: '2030-07-01T20:58:45.000' }, 75],
  ['UTC', { created_at: '2030-07-01 11:59:18' }, 42],
  ['Nowhere/Land', { created_at: localTime }, 0],
  [undefined, { created_at: localTime }, 0],
  ['UTC', { created_at: 'soon' }, 0],
  ['UTC', {}, 0],
  ['Asia/Tokyo', { created_at: '2030-07-01T13:59:30+02:00' }, 30],
  ['UTC', { create_at: '2030-07-01T11:59:50', taskMode: 'stencil_list' as const }, 10],
])('in the time zone %s, the task %j was started %i seconds ago', (timezone, task, seconds) => {
  expect((now - taskStartTime({ taskMode: 'process_list', ...task }, timezone, now)) / 1000).toBe(seconds)
})
