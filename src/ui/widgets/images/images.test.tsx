// @vitest-environment jsdom
import { act, cleanup, fireEvent, render } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../../../core/EventBus'
import { NetworkStatusEvent } from '../../../core/events/NetworkStatusEvent'
import { fileCache } from '../../../platform/files/FileCache'
import { CommonCachedNetworkImageWidget } from './CommonCachedNetworkImageWidget'
import { CommonSourceImageWidget } from './CommonSourceImageWidget'
import { FailCheckCacheNetworkImage } from './FailCheckCacheNetworkImage'
import { ImageLoadFailureManager } from './ImageLoadFailureManager'
import { NetworkImage } from './NetworkImage'
import { ShimmerCacheNetworkImage } from './ShimmerCacheNetworkImage'

/** URLs requested from the file cache. Those that contain "bad" fail. */
let requestedUrls: string[]
// The records of failures and retries are module state that outlives a test, so the tests use
// different bad URLs: `bad1` here, `bad2` there.
beforeEach(() => {
  requestedUrls = []
  vi.spyOn(fileCache, 'url').mockImplementation(async (url) => {
    requestedUrls.push(url)
    if (url.includes('bad')) throw new Error('gone')
    return `blob:${url}`
  })
})
afterEach(cleanup)

async function show(view: React.ReactNode) {
  const { container } = render(view)
  // Each failure leads to another load through promises and effects, so a single flush isn't
  // enough. Ten turns leave room for the six requests of the longest chain.
  for (let turn = 0; turn < 10; turn++) await act(async () => {})
  return { picture: container.querySelector('img')?.getAttribute('src'), text: container.textContent }
}

test('an image that always fails is requested six times, and another six times by the next view', async () => {
  for (const _ of [1, 2]) {
    requestedUrls = []
    expect((await show(<ShimmerCacheNetworkImage url="bad1" errorView="given up" />)).text).toBe('given up')
    // The first load and five retries make six. The second pass gets six again because the final
    // failure resets the count.
    expect(requestedUrls).toHaveLength(6)
  }
})

test('falls back to the next URL, which the next view tries first', async () => {
  // The empty string is filtered out before the first request, so `bad2` is the first candidate.
  const view = () => (
    <CommonCachedNetworkImageWidget urls={['', 'bad2', 'good']} width={10} height={10} errorView="none" />
  )
  expect((await show(view())).picture).toBe('blob:good')
  expect(requestedUrls).toEqual(['bad2', 'good'])

  requestedUrls = []
  expect((await show(view())).picture).toBe('blob:good')
  // `bad2` is now recorded as failed and sorted behind `good`, so it isn't requested.
  expect(requestedUrls).toEqual(['good'])
})

test('shows the error view if all URLs fail', async () => {
  // The error view belongs to the last candidate only; while `bad3` fails, a shimmer without text
  // stands in.
  const urls = ['bad3', 'bad4']
  const view = <CommonCachedNetworkImageWidget urls={urls} width={10} height={10} errorView="none" />
  expect((await show(view)).text).toBe('none')
})

test('forgets the oldest failed URLs', () => {
  // The 501st entry cuts the set down to its newest 250, so `failed 0` is dropped long before the
  // loop ends.
  for (let index = 0; index < 600; index++) ImageLoadFailureManager.recordFailure(`failed ${index}`)
  const sorted = ImageLoadFailureManager.sortUrlsByPriority(['failed 599', 'failed 0', 'other'])
  // `failed 0` counts as untried again and keeps its place before `other`, while `failed 599` is
  // still remembered and goes last.
  expect(sorted).toEqual(['failed 0', 'other', 'failed 599'])
})

test('shows the first image that can be loaded, or an error if there is none', async () => {
  const onShown = vi.fn()
  const view = (urls: string[]) => (
    <FailCheckCacheNetworkImage
      urls={urls}
      onShown={onShown}
      errorBuilder={(url, error) => `"${url}" ${(error as Error).message}`}
    />
  )
  // Two of these can be loaded; the order of the list decides, so `one` wins over `two`.
  const urls = ['https://bad', 'https://one', 'https://two']
  expect((await show(view(urls))).picture).toBe('blob:https://one')
  expect(onShown).toHaveBeenCalledExactlyOnceWith('https://one')
  expect((await show(view(['ftp://one', '']))).text).toBe('"" Image can not be empty.')
})

test('requests the favicon for the domain, but only if a favicon service is configured', async () => {
  expect((await show(<CommonSourceImageWidget url="https://news.example.com" />)).picture).toBeUndefined()
  vi.stubEnv('VITE_FAVICON_SERVICE', 'https://signs.test')
  // The path and the `//` in the query must not end up in the requested domain.
  await show(<CommonSourceImageWidget url="https://news.example.com/today?x=//y" />)
  expect(requestedUrls).toEqual(['https://signs.test/s2/favicons?sz=64&domain=news.example.com'])
  // The service is configured by now, so it's the unusable address that leaves the picture out.
  expect((await show(<CommonSourceImageWidget url="no address" />)).picture).toBeUndefined()
})

test('downloads a damaged image again once, and then only when the network is back', async () => {
  const invalidate = vi.spyOn(fileCache, 'invalidate').mockResolvedValue()
  const view = <NetworkImage url="torn" placeholder="…" errorView="none" />
  const { container } = render(view)
  const settle = async () => {
    for (let turn = 0; turn < 10; turn++) await act(async () => {})
  }
  await settle()
  // The error is fired by hand, as the mocked blob URL has no picture behind it. The first one
  // discards the cached file and loads it again.
  fireEvent.error(container.querySelector('img')!)
  await settle()
  expect([requestedUrls, invalidate.mock.calls]).toEqual([['torn', 'torn'], [['torn']]])
  // The second error for the same URL discards the file once more but gives up: still two
  // requests, now two invalidations.
  fireEvent.error(container.querySelector('img')!)
  await settle()
  expect([requestedUrls.length, invalidate.mock.calls.length, container.textContent]).toEqual([2, 2, 'none'])

  // The network goes away and returns, which makes the failed image start its third load.
  eventBus.fire(new NetworkStatusEvent(['none']))
  await settle()
  eventBus.fire(new NetworkStatusEvent(['ethernet']))
  await settle()
  expect(requestedUrls).toHaveLength(3)
  expect(container.querySelector('img')).not.toBeNull()
})

test('replaces the <img> of a damaged image, and shows the error view if the next one is damaged, too', async () => {
  vi.spyOn(fileCache, 'invalidate').mockResolvedValue()
  // With a source ready at the first render, the `<img>` exists at once and its error can be fired
  // without waiting for a load.
  vi.spyOn(fileCache, 'urlIfReady').mockReturnValueOnce('blob:torn')
  const { container } = render(<NetworkImage url="torn" errorView="none" />)
  const damaged = container.querySelector('img')!
  await act(async () => void fireEvent.error(damaged))
  for (let turn = 0; turn < 10; turn++) await act(async () => {})

  // The old element wouldn't fire another `error` event.
  expect(container.querySelector('img')).not.toBe(damaged)
  // No settling is needed here: the second failure sets its state before anything is awaited.
  fireEvent.error(container.querySelector('img')!)
  expect(container.textContent).toBe('none')
})
