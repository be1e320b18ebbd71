/*
 * Runs the worker's notification code under a Safari user agent, with stubs for `self` and
 * `navigator`, and calls the push listener that it registers. `shown` plays the notification tray:
 * the fake registration fills it and the assertions read it. Tray and fake clock carry over from
 * push to push, so the order of the steps matters.
 */
import { expect, test, vi } from 'vitest'

test('in Safari, shows each message even in a visible app, and keeps its notification for 30 seconds', async () => {
  vi.useFakeTimers()
  let shown: { title: string; tag: string }[] = []
  const registration = {
    getNotifications: async ({ tag }: { tag: string }) => shown.filter((other) => other.tag === tag),
    // Like Safari, doesn't replace notifications that have the same tag.
    async showNotification(title: string, options: { tag: string }) {
      const close = () => {
        shown = shown.filter((other) => other !== notification)
      }
      const notification = { title, ...options, close }
      shown.push(notification)
    },
  }
  const page = { url: 'https://zorvi.test/', visibilityState: 'visible', postMessage: vi.fn() }
  const listeners: Record<string, (event: object) => void> = {}
  vi.stubGlobal('self', {
    addEventListener: (type: string, listener: () => void) => {
      listeners[type] = listener
    },
    clients: { matchAll: async () => [page] },
    registration,
  })
  vi.stubGlobal('navigator', {
    userAgent: 'Mozilla/5.0 (iPhone) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
    locks: { request: async (_name: string, _options: object, act: () => unknown) => act() },
  })
  // Imported only now, because the module reads `self` and adds its listeners while loading.
  await import('./notifications')

  // `JSON.stringify` drops undefined keys, so a push without an id leaves the worker's random one
  // in place.
  const push = async (messageId?: string, notification?: object) => {
    const bundle = JSON.stringify({ groupId: '1' })
    const text = JSON.stringify({ messageId, data: { type: 'tazuri', bundle }, notification })
    // `waitUntil` receives the handler's promise, and resolving with it makes `push` wait until
    // the handler has finished.
    await new Promise((resolve) =>
      listeners.push!({ data: { json: () => JSON.parse(text) }, waitUntil: resolve }),
    )
  }
  const titles = () => shown.map(({ title }) => title)
  await push('a', { title: 'Ana' })
  await push('b', { title: 'Ben' })
  expect(titles()).toEqual(['Ana', 'Ben'])
  expect(page.postMessage).not.toHaveBeenCalled()

  vi.advanceTimersByTime(29_000)
  page.visibilityState = 'hidden'
  await push('c', { title: 'Chloe' })
  expect(titles()).toEqual(['Ana', 'Ben', 'Chloe (2)'])
  // Completes 30 seconds for Ana and Ben (29,000 + 1,000 ms), while Chloe's notification is one
  // second old.
  vi.advanceTimersByTime(1000)
  expect(titles()).toEqual(['Chloe (2)'])

  await push('d', { title: 'Dana' })
  // The worker was stopped before it could close the notification.
  vi.setSystemTime(Date.now() + 60_000)
  // `setSystemTime` moves the clock without running timers, so Chloe's and Dana's notifications
  // are overdue but still shown when this push arrives.
  await push('e')
  expect(titles()).toEqual(['Zorvi (4)'])

  shown = []
  await push(undefined, { title: 'Finn' })
  await push(undefined, { title: 'Gina' })
  expect(titles()).toEqual(['Finn', 'Gina (2)'])
  vi.useRealTimers()
})
