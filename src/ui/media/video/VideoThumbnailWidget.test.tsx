// @vitest-environment jsdom
import { act, cleanup, fireEvent, render } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { eventBus } from '../../../core/EventBus'
import { NetworkStatusEvent } from '../../../core/events/NetworkStatusEvent'
import { VideoThumbnailGenerator } from '../../../platform/media/VideoThumbnailGenerator'
import { VideoThumbnailWidget } from './VideoThumbnailWidget'

afterEach(cleanup)

test('retries a failed video thumbnail when the network is back', async () => {
  // The first attempt yields no image, so the widget falls back to a `video` element. Later
  // attempts succeed.
  vi.spyOn(VideoThumbnailGenerator, 'generateThumbnail')
    .mockResolvedValueOnce(undefined)
    .mockResolvedValue('blob:first')
  const { container } = render(<VideoThumbnailWidget url="film" placeholder="…" errorWidget="none" />)
  // Lets the pending promise settle, as the placeholder is shown until then.
  await act(async () => {})
  // Only an error of the video leads to the `failed` state, in which the widget listens for the
  // network.
  fireEvent.error(container.querySelector('video')!)
  expect(container.textContent).toBe('none')

  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await act(async () => {})
  expect(container.querySelector('img')?.src).toBe('blob:first')
})
