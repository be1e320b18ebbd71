import { expect, test, vi } from 'vitest'
import { putFile } from './putFile'

test('gives a photo of 1 MB more than four minutes, and resolves to undefined after the timeout', async () => {
  const timeoutController = new AbortController()
  const timeout = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(timeoutController.signal)
  const fetchStub = vi.fn(
    (_: string, { signal }: RequestInit) =>
      new Promise<Response>((_, reject) => signal!.addEventListener('abort', () => reject(signal!.reason))),
  )
  vi.stubGlobal('fetch', fetchStub)
  const stalledUpload = putFile('https://put/a', new Blob([new Uint8Array(1_000_000)]), 'image/png')
  expect(timeout.mock.calls[0]![0]).toBeGreaterThan(240_000)
  timeoutController.abort()
  expect(await stalledUpload).toBeUndefined()

  fetchStub.mockResolvedValue(new Response(null, { status: 403 }))
  expect(await putFile('https://put/b', new Blob(['x']), 'image/png')).toBe(403)
})
