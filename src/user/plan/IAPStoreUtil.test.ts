// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { IAPStoreUtil } from './IAPStoreUtil'

test('a store that the phone refused to give is asked for again, and one that is there is kept', async () => {
  vi.stubEnv('VITE_STORE', '')
  const give = vi.fn().mockRejectedValueOnce(new DOMException('Busy', 'OperationError')).mockResolvedValue({})
  vi.stubGlobal('getDigitalGoodsService', give)
  expect(await IAPStoreUtil.store()).toBeUndefined()
  const store = await IAPStoreUtil.store()
  expect(store).toBeDefined()
  expect(await IAPStoreUtil.store()).toBe(store)
})
