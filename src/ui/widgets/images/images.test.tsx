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

/** Every address that was asked for; those with "bad" in them can't be had. */
let asked: string[]
beforeEach(() => {
  asked = []
  vi.spyOn(fileCache, 'url').mockImplementation(async (url) => {
    asked.push(url)
    if (url.includes('bad')) throw new Error('gone')
    return `blob:${url}`
  })
})
afterEach(cleanup)

async function show(view: React.ReactNode) {
  const { container } = render(view)
  for (let turn = 0; turn < 10; turn++) await act(async () => {})
  return { picture: container.querySelector('img')?.getAttribute('src'), text: container.textContent }
}

test('a picture that never comes is tried six times, and again from the start by the next view', async () => {
  for (const _ of [1, 2]) {
    asked = []
    expect((await show(<ShimmerCacheNetworkImage url="bad1" errorView="given up" />)).text).toBe('given up')
    expect(asked).toHaveLength(6)
  }
})

test('the next address of a picture is tried when one fails, and first by the next view', async () => {
  const view = () => (
    <CommonCachedNetworkImageWidget urls={['', 'bad2', 'good']} width={10} height={10} errorView="none" />
  )
  expect((await show(view())).picture).toBe('blob:good')
  expect(asked).toEqual(['bad2', 'good'])

  asked = []
  expect((await show(view())).picture).toBe('blob:good')
  expect(asked).toEqual(['good'])
})

test('when all addresses fail, the error view shows', async () => {
  const urls = ['bad3', 'bad4']
  const view = <CommonCachedNetworkImageWidget urls={urls} width={10} height={10} errorView="none" />
  expect((await show(view)).text).toBe('none')
})

test('only the newest failures are remembered', () => {
  for (let index = 0; index < 600; index++) ImageLoadFailureManager.recordFailure(`failed ${index}`)
  const sorted = ImageLoadFailureManager.sortUrlsByPriority(['failed 599', 'failed 0', 'other'])
  expect(sorted).toEqual(['failed 0', 'other', 'failed 599'])
})

test('of several pictures the first that loads is shown, of none the error', async () => {
  const onShown = vi.fn()
  const view = (urls: string[]) => (
    <FailCheckCacheNetworkImage
      urls={urls}
      onShown={onShown}
      errorBuilder={(url, error) => `"${url}" ${(error as Error).message}`}
    />
  )
  const urls = ['https://bad', 'https://one', 'https://two']
  expect((await show(view(urls))).picture).toBe('blob:https://one')
  expect(onShown).toHaveBeenCalledExactlyOnceWith('https://one')
  expect((await show(view(['ftp://one', '']))).text).toBe('"" Image can not be empty.')
})

test('the sign of a web site is asked for by its domain, where a service knows signs', async () => {
  expect((await show(<CommonSourceImageWidget url="https://news.example.com" />)).picture).toBeUndefined()
  vi.stubEnv('VITE_FAVICON_SERVICE', 'https://signs.test')
  await show(<CommonSourceImageWidget url="https://news.example.com/today?x=//y" />)
  expect(asked).toEqual(['https://signs.test/s2/favicons?sz=64&domain=news.example.com'])
  expect((await show(<CommonSourceImageWidget url="no address" />)).picture).toBeUndefined()
})

test('a damaged picture is fetched anew once; one that could not be had comes with the network', async () => {
  const forget = vi.spyOn(fileCache, 'invalidate').mockResolvedValue()
  const view = <NetworkImage url="torn" placeholder="…" errorView="none" />
  const { container } = render(view)
  const settle = async () => {
    for (let turn = 0; turn < 10; turn++) await act(async () => {})
  }
  await settle()
  fireEvent.error(container.querySelector('img')!)
  await settle()
  expect([asked, forget.mock.calls]).toEqual([['torn', 'torn'], [['torn']]])
  fireEvent.error(container.querySelector('img')!)
  await settle()
  expect([asked.length, forget.mock.calls.length, container.textContent]).toEqual([2, 2, 'none'])

  eventBus.fire(new NetworkStatusEvent(['none']))
  await settle()
  eventBus.fire(new NetworkStatusEvent(['ethernet']))
  await settle()
  expect(asked).toHaveLength(3)
  expect(container.querySelector('img')).not.toBeNull()
})

test('a damaged picture that was at hand makes room for the one that is fetched anew', async () => {
  vi.spyOn(fileCache, 'invalidate').mockResolvedValue()
  vi.spyOn(fileCache, 'urlIfReady').mockReturnValueOnce('blob:torn')
  const { container } = render(<NetworkImage url="torn" errorView="none" />)
  const damaged = container.querySelector('img')!
  await act(async () => void fireEvent.error(damaged))
  for (let turn = 0; turn < 10; turn++) await act(async () => {})

  // The same element would not say again that it is broken.
  expect(container.querySelector('img')).not.toBe(damaged)
  fireEvent.error(container.querySelector('img')!)
  expect(container.textContent).toBe('none')
})
