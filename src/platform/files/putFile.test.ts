import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { putFile } from './putFile'

let request: FakeRequest

/** What the browser does with an upload, as far as it is told to. */
class FakeRequest {
  status = 0
  readonly upload: { onprogress?: () => void } = {}
  onloadend = () => {}
  readonly open = vi.fn()
  readonly setRequestHeader = vi.fn()
  readonly send = vi.fn()
  constructor() {
    request = this
  }
  abort(): void {
    this.onloadend()
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('XMLHttpRequest', FakeRequest)
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('an upload takes its time while it moves, and ends on a dead line', async () => {
  const slow = putFile('https://put/a', new Blob(['x']), 'image/png')
  for (let minute = 0; minute < 10; minute++) {
    await vi.advanceTimersByTimeAsync(29_000)
    request.upload.onprogress!()
  }
  request.status = 200
  request.onloadend()
  expect(await slow).toBe(200)
  expect(request.open.mock.calls).toEqual([['PUT', 'https://put/a']])

  const dead = putFile('https://put/b', new Blob(['x']), 'image/png')
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await dead).toBeUndefined()
})
