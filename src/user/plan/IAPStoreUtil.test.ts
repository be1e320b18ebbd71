// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { IAPStoreUtil } from './IAPStoreUtil'

test('opens the store again after an error, and keeps it once it is open', async () => {
  vi.stubEnv('VITE_STORE', '')
  const getDigitalGoodsService = vi
    .fn()
    .mockRejectedValueOnce(new DOMException('Busy', 'OperationError'))
    .mockResolvedValue({})
  vi.stubGlobal('getDigitalGoodsService', getDigitalGoodsService)
  expect(await IAPStoreUtil.store()).toBeUndefined()
  // The undefined result above also cleared the kept promise, so this call connects again and gets
  // the mock's second answer.
  const store = await IAPStoreUtil.store()
  expect(store).toBeDefined()
  // The promise is now kept, so the same object comes back without reconnecting.
  expect(await IAPStoreUtil.store()).toBe(store)
})
