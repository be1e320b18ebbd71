// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { retryFailedImages } from './retryFailedImages'

test('a drawing that could not be had is hidden, and fetched again when the network is back', async () => {
  retryFailedImages()
  document.body.innerHTML = '<img src="/a.svg"><img src="/b.svg">'
  const [missing, there] = document.images as unknown as [HTMLImageElement, HTMLImageElement]
  const fetched = vi.spyOn(Element.prototype, 'setAttribute')
  const hidden = () => document.querySelectorAll('[data-missing]').length
  there.dispatchEvent(new Event('load'))
  missing.dispatchEvent(new Event('error'))
  expect(hidden()).toBe(1)

  eventBus.fire(new NetworkStatusEvent(['none']))
  await Promise.resolve()
  expect(fetched).not.toHaveBeenCalled()
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await Promise.resolve()
  expect(fetched.mock.contexts).toEqual([missing])
  missing.dispatchEvent(new Event('load'))
  expect(hidden()).toBe(0)
})
