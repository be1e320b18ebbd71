import { expect, test, vi } from 'vitest'
import { uploadFile } from './uploadFile'

test('a photo has minutes on a slow line, and a dead one doesn’t hold it for ever', async () => {
  const time = new AbortController()
  const limit = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(time.signal)
  const send = vi.fn(
    (_: string, { signal }: RequestInit) =>
      new Promise<Response>((_, reject) => signal!.addEventListener('abort', () => reject(signal!.reason))),
  )
  vi.stubGlobal('fetch', send)
  const dead = uploadFile('https://put/a', new Blob([new Uint8Array(1_000_000)]), 'image/png')
  expect(limit.mock.calls[0]![0]).toBeGreaterThan(240_000)
  time.abort()
  expect(await dead).toBeUndefined()

  send.mockResolvedValue(new Response(null, { status: 403 }))
  expect(await uploadFile('https://put/b', new Blob(['x']), 'image/png')).toBe(403)
})
