// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest'
import { FakeTelemetry } from './FakeTelemetry'

// Checks when queued events go out, using a fake `fetch` that records their names and fake timers
// that keep the delayed sending from running.
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
})

test('holds events back while the page is visible, and sends them at once when it is hidden', () => {
  vi.useFakeTimers()
  const sent: string[] = []
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => sent.push(JSON.parse(body).name))
  vi.stubEnv('VITE_EVENTS', '/events')
  const sink = FakeTelemetry.fromEnvironment()!

  sink.send('analytics', 'opened')
  expect(sent).toEqual([])

  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  expect(sent).toEqual(['opened'])
  // The `visibilitychange` listener is used up by now, so this event goes out because `send`
  // itself checks `document.hidden`.
  sink.send('analytics', 'time of use')
  expect(sent).toEqual(['opened', 'time of use'])
})
