/*
 * Runs made-up memory sizes through the shared `DeviceUtil` and checks both answers that depend on
 * them.
 */
import { expect, test } from 'vitest'
import { DeviceUtil } from './DeviceUtil'
import { getPhoneMaxConcurrentPlayers } from './getPhoneMaxConcurrentPlayers'

// 3.9 is rounded down to 3, while an unknown size counts as 6, just enough not to be low.
test.each([
  [3.9, true, 1],
  [4, true, 2],
  [undefined, false, 3],
  [8, false, 6],
])('with %s GiB of memory: low RAM = $1, animated games = $2', async (memoryInGiB, isLow, players) => {
  await DeviceUtil.init({ info: async () => ({ model: '', memoryInGiB }) })
  expect([DeviceUtil.isLowRamDevice(), getPhoneMaxConcurrentPlayers()]).toEqual([isLow, players])
})
