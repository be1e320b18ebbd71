// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { retryImagesOnReconnect } from './retryImagesOnReconnect'

test('hides an image that failed to load, and reloads it when the network is back', async () => {
  retryImagesOnReconnect()
  document.body.innerHTML = '<img src="/a.svg"><img src="/b.svg">'
  const [failedImage, loadedImage] = document.images as unknown as [HTMLImageElement, HTMLImageElement]
  const setAttribute = vi.spyOn(Element.prototype, 'setAttribute')
  const hiddenCount = () => document.querySelectorAll('[data-missing]').length
  loadedImage.dispatchEvent(new Event('load'))
  failedImage.dispatchEvent(new Event('error'))
  expect(hiddenCount()).toBe(1)

  eventBus.fire(new NetworkStatusEvent(['none']))
  await Promise.resolve()
  expect(setAttribute).not.toHaveBeenCalled()
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await Promise.resolve()
  expect(setAttribute.mock.contexts).toEqual([failedImage])
  failedImage.dispatchEvent(new Event('load'))
  expect(hiddenCount()).toBe(0)
})
