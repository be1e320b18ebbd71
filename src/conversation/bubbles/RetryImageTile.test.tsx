// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { fileCache } from '../../platform/files/FileCache'
import { PhotoThumbnail } from './file/PhotoThumbnail'
import { MediaCard } from './MediaCard'

// Unmounts the view, so that the next case doesn't find its buttons too.
afterEach(cleanup)

const url = 'https://late'
/**
 * Shared by both cases, which is why its calls are cleared at the end of each.
 */
const onTap = vi.fn()

test.each([
  ['photo', <PhotoThumbnail key="" photo={{ attachment_url: url }} onTap={onTap} />],
  ['card', <MediaCard key="" imageUrl={url} aspectRatio={1} title="Late" onTap={onTap} />],
])('a %s that only loads after a reconnect opens when tapped', async (_, view) => {
  // The mock reads this on each call, so flipping it later lets the next load succeed.
  let isOnline = false
  vi.spyOn(fileCache, 'url').mockImplementation(async () => {
    if (!isOnline) throw new Error('No network')
    return 'blob:late'
  })
  const settle = async () => {
    // Each empty `act` flushes pending promises and effects; a load may need several turns before
    // its outcome is rendered.
    for (let turn = 0; turn < 10; turn++) await act(async () => {})
  }
  const { container } = render(view)
  await settle()
  // This one button is the retry tile, because the container has no tap handler while the tile is
  // visible.
  expect(screen.getAllByRole('button')).toHaveLength(1)
  expect(container.querySelector('img')).toBeNull()

  isOnline = true
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await settle()
  fireEvent.click(container.querySelector('img')!)
  expect(onTap).toHaveBeenCalledOnce()
  onTap.mockClear()
})
